#pragma once

#include <optional>
#include <QJsonObject>

/// What to do with each new email from a sender.
struct MailRule
{
    enum class Action { remove, move, flag, markRead };

    QString name = {};
    QString sender = {}; ///< matched by `MailAddress::isReferredToBy`
    Action action = Action::remove;
    QString destination = {}; ///< the mailbox for `move`

    /// Finds the action by its name, ignoring case. An empty name means "delete". Throws an Error if the rule isn't
    /// valid, and an OpenQuestion if the mailbox is missing.
    static MailRule from(const QString& name, const QString& sender, const QString& action, const QString& destination);

    /// The mailbox that the emails are moved to, or nothing if they stay.
    std::optional<QString> mailbox() const;

    /// What the rule does: "move to Archive".
    QString description() const;

    QJsonObject toJson() const;
    /// Throws in the same cases as `from`. Also throws if the action is missing, because a typo must not delete emails.
    static MailRule fromJson(const QJsonObject& json);

    bool operator==(const MailRule&) const = default;
};
