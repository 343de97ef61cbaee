#include "generators/mobile/repair/ScreenHelpers.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/repair/CodeSearch.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
/// Without designed screens, the model itself decides which file has which declarations.
bool isScreenOfDesign(const RepairContext& context)
{
    return context.file.role == FileRole::screen && !context.file.subject.isEmpty();
}

/// Whether a type in this file is ever created with a lambda. If not, and there's an `enum class Tab`, Kotlin takes
/// `Tab(onClick = { … })` for the function from Compose.
bool isCreatedWithLambda(const ScannedCode& source, const QString& type)
{
    return source.syntax() != Syntax::kotlin ||
           source.contains(
               pattern(uR"(\bfun (interface )?%1\b|\bclass %1(<.*>)?\(([^()]|\([^()]*\))*?->)"_s.arg(type)));
}

/// Whether there's a lambda among the arguments that begin here, or after them.
bool takesLambda(const ScannedCode& source, qsizetype position)
{
    const QStringView code = source.code();
    const qsizetype close = code.sliced(position).startsWith(u'(') ? source.matchingBracket(position) : -1;
    const qsizetype afterArguments = std::max(position, close + 1);
    return code.sliced(position, afterArguments - position).contains(u'{') ||
           code.sliced(afterArguments).startsWith(u" {");
}
} // namespace

QString ScreenHelpers::makePrivate(const ScannedCode& source, const RepairContext& context)
{
    if (!isScreenOfDesign(context))
        return source.text();
    // An extension that adds a protocol can't be private.
    const QString declaration =
        uR"(^((?:@\w+(?:\([^()\n]*\))?\s+)*)(?:(?:public|internal) )?((?!(?:file)?private )(?:[a-z]+ )*)"
        uR"((?:func?(?! interface)|va[lr]|let|extension(?![^{\n]*:)) ++(?!%1\b)))"_s;
    return source.replaced(
        pattern(declaration.arg(QFileInfo(context.file.path).baseName())), [&](const QRegularExpressionMatch& match) {
            return source.enclosing(match.capturedStart()) >= 0 ? match.captured()
                                                                : match.captured(1) + u"private "_s + match.captured(2);
        });
}

QString ScreenHelpers::nameAfterScreen(const ScannedCode& source, const RepairContext& context)
{
    if (!isScreenOfDesign(context))
        return source.text();
    const QString screen = QFileInfo(context.file.path).baseName();
    const QString declaration =
        uR"(^(?:@\w+(?:\([^()\n]*\))?\s+)*(?:[a-z]+ )*(?:class|struct|enum(?! class)|interface|object|protocol|typealias) ++(?!%1)(\w+))"_s;
    const QStringList models = namesOf(context.design.entities);
    QStringList types;
    QStringList shared; // types that share their name with a function
    for (const QRegularExpressionMatch& match : source.matches(pattern(declaration.arg(screen)))) {
        const QString name = match.captured(1);
        const bool isImported = source.contains(pattern(uR"(^import .*\.%1$)"_s.arg(name)));
        if (source.enclosing(match.capturedStart()) >= 0 || isImported || models.contains(name))
            continue;
        types << name;
        if (!isCreatedWithLambda(source, name))
            shared << name;
    }
    return source.replaced(pattern(uR"((?<![\w.])(?<type>(?<=: |class |interface |object ))?%1)"_s.arg(anyOf(types))),
                           [&](const QRegularExpressionMatch& match) {
                               const bool isFunction = !match.hasCaptured(u"type") &&
                                                       shared.contains(match.captured()) &&
                                                       takesLambda(source, match.capturedEnd());
                               return isFunction ? match.captured() : screen + match.captured();
                           });
}
