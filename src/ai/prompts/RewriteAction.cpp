/*
 * Turns a rewrite action into a prompt and reads the list of actions to show, both based on the
 * `rewriteActions` table.
 */
#include "ai/prompts/RewriteAction.h"

#include <algorithm>

using namespace Qt::StringLiterals;

QString RewriteAction::name() const
{
    // The table has no entry for `custom`, so it must not be used as an index.
    return kind == custom ? u"Custom"_s : rewriteActions[kind].name.toString();
}

QString RewriteAction::buildRewritePrompt(const QString& text, const RewriteAction& action)
{
    const QString instruction =
        action.kind == custom ? action.instruction : rewriteActions[action.kind].instruction.toString();
    return instruction + u"\n\nText to rewrite:\n"_s + text +
           u"\n\nKeep the language of the text, unless told otherwise above. Return ONLY the rewritten text, nothing else."_s;
}

QList<RewriteAction::Kind> RewriteAction::visibleKinds(const QString& names)
{
    const QStringList pieces = names.split(u',');
    QList<Kind> named;
    QList<Kind> all;
    // Going through the table rather than the list gives the order of the buttons and drops
    // duplicates: "Friendly, Concise,Concise" results in concise and friendly. Names have to match
    // in case, and unknown ones are ignored.
    for (const RewriteActionInfo& action : rewriteActions) {
        all << action.kind;
        if (std::ranges::any_of(pieces, [&](const QString& piece) { return piece.trimmed() == action.name; }))
            named << action.kind;
    }
    return named.isEmpty() ? all : named;
}
