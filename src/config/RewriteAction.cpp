/*
 * Builds the prompt for a rewrite from the table of actions, or from the user's own instruction.
 */
#include "config/RewriteAction.h"

using namespace Qt::StringLiterals;

QString RewriteAction::name() const
{
    // The custom kind is handled before the table is indexed, here and in the prompt.
    return kind == custom ? u"Custom"_s : rewriteActions[kind].name.toString();
}

QString RewriteAction::buildRewritePrompt(const QString& text, const RewriteAction& action)
{
    const QString instruction =
        action.kind == custom ? action.instruction : rewriteActions[action.kind].instruction.toString();
    return instruction + u"\n\nText to rewrite:\n"_s + text + u"\n\nReturn ONLY the rewritten text, nothing else."_s;
}
