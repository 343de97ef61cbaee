/*
 * Builds email rules from request parameters or JSON, and converts them to JSON or a translated
 * description. Both ways in pass through `from`, which checks the input before it returns a rule.
 * A single table links the actions to their raw words and translation IDs.
 */
#include "actions/mail/MailRule.h"

#include "actions/OpenQuestion.h"
#include "base/EnumTable.h"
#include "platform/Mail.h"

using namespace Qt::StringLiterals;

namespace {
struct ActionWords
{
    MailRule::Action action;
    QStringView rawValue;
    const char* description;
};

constexpr ActionWords actions[] = {
    {MailRule::Action::remove, u"delete", QT_TRID_NOOP("action.email.rule.delete")},
    {MailRule::Action::move, u"move", QT_TRID_NOOP("action.email.rule.move")},
    {MailRule::Action::flag, u"flag", QT_TRID_NOOP("action.email.rule.flag")},
    {MailRule::Action::markRead, u"markread", QT_TRID_NOOP("action.email.rule.markRead")},
};
// `from` turns a position in the table into an Action, such as 2 into `flag`, and other methods
// use the action as an index. A different order would silently swap actions.
static_assert(isInEnumOrder(actions, &ActionWords::action));
} // namespace

MailRule MailRule::from(const QString& name, const QString& sender, const QString& action, const QString& destination)
{
    if (sender.trimmed().isEmpty())
        throw Error(qtTrId("action.email.missingRuleSender"));
    // Case is ignored in the search, but a generated rule name keeps the given spelling.
    const QString actionName = action.isEmpty() ? u"delete"_s : action;
    const auto found = std::ranges::find(actions, actionName.toLower(), &ActionWords::rawValue);
    if (found == std::end(actions))
        throw Error(qtTrId("action.email.unsupportedRuleAction").arg(action));

    MailRule rule{.name = name.isEmpty() ? u"Quorin: %1 from %2"_s.arg(actionName, sender) : name,
                  .sender = sender.trimmed(),
                  .action = Action(found - actions)};
    // A destination that's given with another action is ignored.
    if (rule.action == Action::move) {
        if (destination.trimmed().isEmpty())
            throw OpenQuestion(qtTrId("action.email.whichMailbox").arg(rule.sender));
        rule.destination = destination.trimmed();
        Mail::checkMailboxName(rule.destination);
    }
    return rule;
}

std::optional<QString> MailRule::mailbox() const
{
    // Deleting means moving to the trash. Flagging and marking as read have no target mailbox.
    if (action == Action::remove)
        return Mail::trash;
    return action == Action::move ? std::optional(destination) : std::nullopt;
}

QString MailRule::description() const
{
    const QString text = qtTrId(actions[int(action)].description);
    return action == Action::move ? text.arg(destination) : text;
}

QJsonObject MailRule::toJson() const
{
    QJsonObject json{{u"name"_s, name}, {u"from"_s, sender}, {u"action"_s, actions[int(action)].rawValue.toString()}};
    if (action == Action::move)
        json.insert(u"destination"_s, destination);
    return json;
}

MailRule MailRule::fromJson(const QJsonObject& json)
{
    // This must be checked before calling `from`, which would take a missing action as "delete"
    // and turn an incomplete rule into one that removes emails.
    const QString action = json[u"action"].toString();
    if (action.isEmpty())
        throw Error(qtTrId("action.email.incompleteRule"));
    return from(json[u"name"].toString(), json[u"from"].toString(), action, json[u"destination"].toString());
}
