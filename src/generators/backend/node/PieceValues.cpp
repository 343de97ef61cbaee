/*
 * Collects what the templates for one Node.js file need to know about its entity. It starts from
 * the file's subject or name, looks for the model and the table that mean the same entity under a
 * slightly different spelling, and then adds these to the values that BackendValues has for the
 * whole design. SQL databases take their columns from the known entity fields, while MongoDB
 * relies on the model's file.
 */
#include "generators/backend/node/PieceValues.h"

#include "base/text/Text.h"
#include "codegen/names/Identifier.h"
#include "codegen/names/Plural.h"
#include "generators/backend/Backends.h"
#include "generators/backend/BackendValues.h"
#include "generators/backend/EntityFields.h"

#include <algorithm>
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Whether both name the same entity: a model may mix "orderitem", OrderItem, and "order_items".
bool nameSameEntity(QString one, QString other)
{
    // Without underscores and capitals, "order_items" becomes "orderitems", which equals the
    // plural of "orderitem". The plural is tried on both sides, so the order of the arguments
    // doesn't matter.
    one = one.remove(u'_').toLower();
    other = other.remove(u'_').toLower();
    return one == other || pluralize(one) == other || one == pluralize(other);
}

/// The path from the file's folder to `src`, as `require` expects it.
QString pathToSources(const QString& path)
{
    // The leading slashes make both paths absolute, so the result doesn't depend on the current
    // folder. For src/routes/orders.js it is "..", and for a file directly in src it is ".". A
    // file next to src would get "src", which `require` would look up as a package, hence the "./"
    // in front.
    const QString relativePath = QDir(u'/' + QFileInfo(path).path()).relativeFilePath(u"/src"_s);
    return QDir::cleanPath(relativePath.isEmpty() ? u"."_s : relativePath)
        .replace(QRegularExpression(u"^src"_s), u"./src"_s);
}

/// The statements in the part's schema or else in the API plan.
QString tableStatements(const ProjectDesign& design, const ProjectPart& part)
{
    // `[^;]*` also matches line breaks, so a match runs from the start of the line with CREATE
    // TABLE to the end of the line with the next semicolon.
    static const QRegularExpression statement(u"^.*CREATE TABLE[^;]*;?.*"_s, QRegularExpression::MultilineOption);
    const auto schema = std::ranges::find(part.plan, FileRole::schema, &PlannedFile::role);
    const bool isWritten = schema != part.plan.end() && part.owns(schema->path);
    const QString text = isWritten ? part.text(schema->path) : design.architecture;
    QStringList statements;
    for (const QRegularExpressionMatch& match : statement.globalMatch(text))
        statements << match.captured();
    return statements.join(u'\n');
}

QJsonObject columnValues(const QStringList& columns, DatabaseType database)
{
    QStringList placeholders;
    // PostgreSQL numbers its placeholders from 1, so two columns give "$1, $2", and the other
    // databases get "?, ?".
    for (qsizetype number = 1; number <= columns.size(); ++number)
        placeholders << (database == DatabaseType::postgres ? u"$%1"_s.arg(number) : u"?"_s);
    return {{u"names"_s, columns.join(u", ")},
            {u"quoted"_s, u"\"%1\""_s.arg(columns.join(u"\", \""))},
            {u"placeholders"_s, placeholders.join(u", ")}};
}
} // namespace

QJsonObject pieceValues(const ProjectDesign& design, const PlannedFile& file, const ProjectPart& part)
{
    const QString fileName = QFileInfo(file.path).baseName();
    const QString entity = file.subject.isEmpty() ? Identifier::typeFrom(fileName) : file.subject;
    const bool isSql = traitsOf(design.request.databaseType).isSql;

    PlannedFile model;
    // An exact name wins wherever it is in the list, because nothing replaces it once it's found.
    // Among loose matches, the last one stays.
    for (const PlannedFile& other : part.writtenFiles()) {
        if (other.role == FileRole::model && nameSameEntity(other.subject, entity) && model.subject != entity)
            model = other;
    }
    const EntityFields known = isSql ? entityFields(design, part) : EntityFields();
    // In MongoDB, the model's file takes the place of a table.
    QString table = model.subject.isEmpty() || isSql ? entity : model.subject;
    // This stops changing `table` as soon as it is a known name, so an exact match is kept and
    // otherwise the first loose match is taken.
    for (const QString& name : known.keys()) {
        if (nameSameEntity(name, entity) && !known.contains(table))
            table = name;
    }

    QJsonObject values = BackendValues::of(design);
    values[u"path"_s] = file.path;
    values[u"src"_s] = pathToSources(file.path);
    values[u"entity"_s] = entity;
    values[u"route"_s] = inLowerCase(entity);
    values[u"table"_s] = table.toLower();
    // The lookup needs the table's name as `known` spells it. Only the value for the templates is
    // in lower case.
    values[u"columns"_s] = columnValues(known.value(table).keys(), design.request.databaseType);
    values[u"model"_s] = QJsonObject{{u"name"_s, model.subject}, {u"file"_s, QFileInfo(model.path).fileName()}};
    values[u"isStored"_s] = isSql ? known.contains(table) : !model.path.isEmpty();
    values[u"hasFixedHandlers"_s] = part.owns(u"src/db/tables.js"_s) && (isSql || !model.path.isEmpty());
    // The word brings its own space, so leaving it out for SQLite leaves no gap.
    values[u"asyncWord"_s] = traitsOf(design.request.databaseType).type == DatabaseType::sqlite ? u""_s : u"async "_s;
    values[u"schema"_s] = tableStatements(design, part);
    values[u"apiDesign"_s] = design.architecture.isEmpty() ? u"A simple REST API"_s : design.architecture;
    return values;
}
