/*
 * Splits the generation of certain Node.js files into a fixed skeleton and small gaps that the
 * model fills. The kind of file is found from its role or path and selects a row of templates; the
 * rendered skeleton then decides which gaps exist. The result is a Decomposition with prompts,
 * texts and a function that accepts or rejects the reply for a gap. Routes get their own
 * functions, since their handlers are checked for the operation and the database, and lost imports
 * are put back at the end.
 */
#include "generators/backend/node/NodeJSPieces.h"

#include "base/EnumTable.h"
#include "codegen/files/replies/CodeParser.h"
#include "generators/backend/Backends.h"
#include "generators/backend/BackendTemplates.h"
#include "generators/backend/node/NodeJSCode.h"
#include "generators/backend/node/PieceValues.h"
#include "generators/backend/node/RouteOperations.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Type = NodeJSPieces::DecomposableFileType;

namespace {
/// Each kind has two templates in node/pieces: NAME.js is the skeleton, and NAME-operation.txt the prompt for a gap.
constexpr struct FileKind
{
    Type type;
    QStringView name;
    // Looked for anywhere in the path, but routes and models are recognized by their role before
    // that.
    QStringView pathWords;
    QStringView operations; ///< separated by spaces; those without a marker in the skeleton are skipped
    QStringView description;
    QStringView title;
    QStringView completeFileMarker = u"module.exports";
} kinds[] = {
    {Type::route, u"route", u"routes/", u"GET_ALL GET_ONE POST PUT DELETE", u"route file", u"Route file"},
    {Type::database, u"database", u"database.js", u"INIT GET_DB SAVE", u"database file", u"Database File"},
    {Type::server, u"server", u"server.js", u"MIDDLEWARE SWAGGER ROUTES ERROR_HANDLER LISTEN", u"server file",
     u"Server File", u"app.listen"},
    {Type::model, u"model", u"models/", u"FIELDS VALIDATION", u"model file", u"Model File"},
    {Type::swagger, u"swagger", u"swagger.js", u"SETUP PATHS", u"swagger config", u"Swagger Config"},
};
// The rows are indexed by Type, and a row's position is turned back into one. Type::none has to
// follow directly after the last row's type, because that's the index when nothing matches.
static_assert(isInEnumOrder(kinds, &FileKind::type));

QString fill(const QString& name, const QJsonObject& values)
{
    return BackendTemplates::fill(u"node/pieces/"_s + name, values);
}

QList<Gap> gapsOf(const FileKind& kind, const QString& skeleton, QJsonObject values, bool hasDefaultCode)
{
    const QStringList operations = kind.operations.toString().split(u' ');
    QList<Gap> gaps;
    for (const QString& operation : operations) {
        const QString marker = Decomposition::markerOf(operation);
        if (!skeleton.contains(marker))
            continue;
        QJsonObject is;
        for (const QString& other : operations)
            is[other] = other == operation;
        values[u"is"_s] = is;
        gaps << Gap{.marker = marker,
                    .prompt = fill(u"%1-operation.txt"_s.arg(kind.name), values),
                    .defaultCode = hasDefaultCode ? fill(u"fixed-handler.js"_s, values) : QString(),
                    .name = operation};
    }
    return gaps;
}

/// Each prompt ends with the line that the model's code has to begin with. The skeleton and the other operations rely
/// on the name in that line.
std::optional<QString> acceptDefinition(const Gap& gap, const QString& reply)
{
    // "async function saveBook(book) {" gives saveBook. The prompt mustn't end with a line break,
    // or the name would be empty and any reply would contain it.
    static const QRegularExpression firstName(uR"(^(?:async |function |const )*([\p{L}\d_.]+))"_s);
    const QString name = firstName.match(gap.prompt.section(u'\n', -1)).captured(1);
    const QString code = reply.section(u"module.exports"_s, 0, 0).trimmed(); // the export is part of the skeleton
    // The second alternative, beginning with the name, admits definitions without any of the words
    // that mark JavaScript.
    const bool isUsable = code.contains(name) && CodeParser::isCodeComplete(code) &&
                          (NodeJSCode::isValidCodeResponse(code) || code.startsWith(name));
    return isUsable ? std::optional(code) : std::nullopt;
}

/// Restores imports that the model dropped from the skeleton. The prompts tell the model that it can use these imports,
/// and no check would notice that they're missing.
QString withImports(const QString& text, const QString& imports)
{
    static const QRegularExpression import(uR"(^const \{ (.+) \} = (require\(.+\));$)"_s,
                                           QRegularExpression::MultilineOption);
    QString missing;
    for (const QRegularExpressionMatch& line : import.globalMatch(imports)) {
        QStringList names = line.captured(1).split(u", "_s);
        // Keeps just the names that are called but not declared, since declaring a constant twice
        // is a syntax error. If the text calls saveDb() but not getDb(), only saveDb is imported
        // from their common line.
        names.removeIf([&](const QString& name) {
            const QRegularExpression declared(uR"(\b(const|let|var|function|class)\s+(\{[^}]*\b)?%1\b)"_s.arg(name),
                                              QRegularExpression::UseUnicodePropertiesOption);
            return !text.contains(name + u'(') || text.contains(declared);
        });
        if (!names.isEmpty())
            missing += u"const { %1 } = %2;\n"_s.arg(names.join(u", "), line.captured(2));
    }
    return missing + text;
}

// Has to run after the skeleton is set, as the completing function takes a copy of it. A reference
// into `pieces` could dangle once the decomposition is returned.
void makeRoute(Decomposition& pieces, const QJsonObject& values, DatabaseType database)
{
    pieces.texts.beginning = {u"  Generating route skeleton..."_s};
    pieces.texts.operation = u"  Generating %1 endpoint..."_s;
    pieces.texts.completing = u"  Completing any unfinished code..."_s;
    pieces.acceptOperation = [database](const Gap& gap, const QString& reply) {
        const QString handler = RouteOperations::handlerIn(reply, gap.name);
        return RouteOperations::isOperationComplete(handler, gap.name, database) ? std::optional(handler)
                                                                                 : std::nullopt;
    };
    // The fixed handlers may call tableOf even if the skeleton doesn't import it. withImports()
    // adds this line only if the finished text calls tableOf without declaring it.
    const QString fixedHandlerImport =
        u"const { tableOf } = require('%1/db/tables');\n"_s.arg(values[u"src"].toString());
    pieces.complete = [skeleton = pieces.skeleton, fixedHandlerImport](const QString& assembled) {
        const std::optional<QString> text = RouteOperations::completed(assembled, skeleton.gaps);
        return text ? std::optional(withImports(*text, fixedHandlerImport + skeleton.text)) : std::nullopt;
    };
}
} // namespace

Type NodeJSPieces::getDecomposableFileType(const PlannedFile& file)
{
    if (file.role == FileRole::route || file.role == FileRole::model)
        return file.role == FileRole::route ? Type::route : Type::model;
    if (file.role != FileRole::other || !file.path.endsWith(u".js") || file.path.endsWith(u"index.js"))
        return Type::none;
    const auto* kind =
        std::ranges::find_if(kinds, [&](const FileKind& kind) { return file.path.contains(kind.pathWords); });
    // src/database.js is found in the second row and gives Type(1). Without a match the index is
    // 5, one past the last row, which has to be Type::none.
    return Type(kind - kinds);
}

std::optional<Decomposition> NodeJSPieces::decomposition(const ProjectDesign& design, const PlannedFile& file,
                                                         const ProjectPart& part)
{
    const Type type = getDecomposableFileType(file);
    if (type == Type::none)
        return {};
    const FileKind& kind = kinds[int(type)];
    const bool isRoute = type == Type::route;
    QJsonObject values = pieceValues(design, file, part);
    if (isRoute && !values[u"isStored"_s].toBool()) // its operations would need a table that doesn't exist
        return {};
    const QString skeleton = fill(u"%1.js"_s.arg(kind.name), values);
    // Rendered before it becomes a value itself, so that the templates filled below can refer to
    // the skeleton.
    values[u"skeleton"_s] = skeleton;
    values[u"isRoute"_s] = isRoute;

    const QString description = kind.description.toString();
    Decomposition pieces{
        .description = description,
        .texts = {.beginning = {u"Using decomposed generation for %1..."_s.arg(description),
                                u"  Generating %1 skeleton..."_s.arg(description)},
                  .whole = u"  Generated complete "_s + description,
                  .operation = u"  Generating %1..."_s,
                  .assembled = u"  ✓ %1 assembled"_s.arg(kind.title)},
        .prompt = fill(u"skeleton.txt"_s, values),
        .skeleton = {skeleton, gapsOf(kind, skeleton, values, isRoute && values[u"hasFixedHandlers"].toBool())},
        .completeFileMarker = kind.completeFileMarker.toString(),
        .acceptOperation = acceptDefinition};
    // Comes last because it replaces acceptDefinition and some of the general texts.
    if (isRoute)
        makeRoute(pieces, values, traitsOf(design.request.databaseType).type);
    return pieces;
}
