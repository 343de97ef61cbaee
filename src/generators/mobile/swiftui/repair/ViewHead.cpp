/*
 * Finds the struct of a planned screen and checks or edits the part of it that decides how other
 * code can create it. All three passes start with viewOf, which collects the struct's direct
 * properties and initializers, and they share no state beyond that. One pass gives a reason for
 * rejection, while the others return the text, edited or as it was. For a file that isn't a
 * screen, viewOf gives an empty View, which makes every pass do nothing.
 */
#include "generators/mobile/swiftui/repair/ViewHead.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/repair/Edits.h"
#include "generators/mobile/swiftui/SwiftNames.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
struct View
{
    QString name = {};
    // The model type of the item that the screen is about. Empty if the screen has none, which
    // also turns off both editing passes.
    QString item = {};
    qsizetype open = 0; ///< the opening brace of the view's struct
    QList<QRegularExpressionMatch> properties = {};
    QList<QRegularExpressionMatch> initializers = {};
};

/// The screen in this file. Empty if the source doesn't have it.
View viewOf(const ScannedCode& source, const RepairContext& context)
{
    // The subject is looked up among the design's own names, but the struct is named by
    // SwiftNames::naming. The index leads from one to the other, so both lists of screens must
    // have the same order.
    const qsizetype index = namesOf(context.design.screens).indexOf(context.file.subject);
    if (index < 0 || context.file.role != FileRole::screen)
        return {};
    const MobileApp app(context.design, SwiftNames::naming);
    const QString name = app.screens[index].name;
    const QRegularExpressionMatch type =
        pattern(uR"(\bstruct\s+%1%2[^{]*\{)"_s.arg(name, nameEnd)).match(source.code());
    if (!type.hasMatch())
        return {};
    View view{name, app.itemModels.value(name), type.capturedEnd() - 1};
    // Keeps a match only if the innermost bracket around it is the struct's own brace. A `let`
    // inside `body` or in a nested type is therefore left out.
    const auto members = [&](const QString& declaration) {
        QList<QRegularExpressionMatch> found;
        for (const QRegularExpressionMatch& match : pattern(declaration).globalMatch(source.code())) {
            if (source.enclosing(match.capturedStart()) == view.open)
                found << match;
        }
        return found;
    };
    // The groups are: attributes and modifiers, the keyword, the name, the type, and what follows.
    view.properties = members(
        uR"(((?:@\w+(?:\((?:[^()]|\([^()]*\))*\))?\s+|\b(?:private|fileprivate|public|internal|static|lazy)\s+)*))"
        uR"(\b(let|var)\s+(\w+)(?:\s*:\s*([^\n={]+))?\s*([={]?))"_s);
    view.initializers = members(uR"(\binit\s*\()"_s);
    return view;
}

/// Whether only the caller can give this property its first value.
bool isRequired(const QRegularExpressionMatch& property)
{
    static const QRegularExpression given(
        u"@(Environment|EnvironmentObject|FocusState|Namespace|Query|FetchRequest|Binding)\\b"_s);
    // Swift sets an optional `var` to nil by itself, but not an optional `let`. So `var note:
    // String?` isn't required, while `let note: String?` is.
    const bool isNil = property.captured(2) == u"var" && property.captured(4).trimmed().endsWith(u'?');
    // The last group is "=" for a property with a value and "{" for a computed one. Neither needs
    // anything from the caller.
    return property.captured(5).isEmpty() && !isNil && !property.captured(1).contains(given);
}
} // namespace

QString ViewHead::rejectionReason(const ScannedCode& source, const RepairContext& context)
{
    const View view = viewOf(source, context);
    const auto hasNoParameters = [&](const QRegularExpressionMatch& initializer) {
        qsizetype at = skipWhitespace(source, initializer.capturedEnd());
        // Goes through the parameters one by one and stops at the first without a default.
        // `init()` and `init(title: String = "")` pass, but `init(title: String)` doesn't.
        for (const qsizetype close = source.matchingBracket(initializer.capturedEnd() - 1); at < close;) {
            const qsizetype end = source.endOfArgument(at);
            if (!source.code().sliced(at, end - at).contains(u'='))
                return false;
            at = skipWhitespace(source, end + 1);
        }
        return true;
    };
    const QString advice =
        u" The app creates this view as %1(). Declare the properties that it gets as the skeleton does, and give all "
        "others an initial value."_s.arg(view.name);
    // A struct with its own initializer in its body gets no memberwise one from Swift, so the
    // properties don't matter here. One initializer that works without arguments is enough.
    if (!view.initializers.isEmpty())
        return std::ranges::any_of(view.initializers, hasNoParameters) ? QString()
                                                                       : u"Nothing calls its initializer."_s + advice;
    const auto required = std::ranges::find_if(view.properties, isRequired);
    return required == view.properties.end()
               ? QString()
               : u"Nothing passes it the property \"%1\"."_s.arg(required->captured(3)) + advice;
}

QString ViewHead::addItem(const ScannedCode& source, const RepairContext& context)
{
    const View view = viewOf(source, context);
    const auto isItem = [](const QRegularExpressionMatch& property) { return property.captured(3) == u"item"; };
    if (view.item.isEmpty() || std::ranges::any_of(view.properties, isItem))
        return source.text();
    // An optional `var` starts as nil, so the view can be created both with and without the item.
    return QString(source.text()).insert(view.open + 1, u"\n    var item: %1?"_s.arg(view.item));
}

QString ViewHead::fixPrivateVariables(const ScannedCode& source, const RepairContext& context)
{
    const View view = viewOf(source, context);
    if (view.item.isEmpty() || !view.initializers.isEmpty())
        return source.text();
    Edits edits;
    for (const QRegularExpressionMatch& property : view.properties) {
        // A view can only change properties that have a wrapper such as @State, so all others can be constants.
        const bool isPlain = property.captured(1).contains(pattern(uR"(\A(file)?private\s+\z)"_s));
        // Swift leaves a `let` with a value out of the memberwise initializer, so its private
        // access no longer limits that initializer. Computed properties have to stay `var`.
        if (isPlain && property.captured(2) == u"var" && property.captured(5) == u"=")
            edits.replace(property.capturedStart(2), property.capturedEnd(2), u"let"_s);
    }
    return edits.appliedTo(source.text());
}
