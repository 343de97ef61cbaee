#pragma once

#include <optional>
#include <QJsonObject>

/// What is done with each new mail of a sender.
struct MailRule
{
    enum class Action { remove, move, flag, markRead };

    QString name = {};
    QString sender = {}; ///< as in `MailAddress::isMeantBy`
    Action action = Action::remove;
    QString destination = {}; ///< the mailbox, for `move`

    /// Takes the action by its name in any letter case, empty for "delete". Throws an Error when it makes no rule, an
    /// OpenQuestion when it doesn't say where the mails go.
    static MailRule from(const QString& name, const QString& sender, const QString& action, const QString& destination);

    /// Where the mails go; nothing when they stay.
    std::optional<QString> mailbox() const;

    /// "move to Archive"
    QString description() const;

    QJsonObject toJson() const;
    /// Throws like `from`, and when the action is missing: a slip of the pen must not delete mail.
    static MailRule fromJson(const QJsonObject& json);

    bool operator==(const MailRule&) const = default;
};
