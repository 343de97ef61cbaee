#pragma once

#include "actions/ActionTerms.h"
#include "platform/MailMessage.h"

#include <QDateTime>
#include <QJsonObject>
#include <QMap>
#include <QUuid>

using ActionParameters = QMap<QString, QString>;

/// A number that stands for one certain mail, whatever has been listed since.
struct PinnedMail
{
    QString number = {};
    MailMessage message = {};

    bool operator==(const PinnedMail& other) const { return number == other.number && message.id == other.message.id; }
};

/// One action that a model, a command or a workflow proposes.
struct ActionRequest
{
    QUuid id = QUuid::createUuid();
    ActionProviderType provider = {};
    ActionType actionType = {};
    ActionParameters parameters = {};
    QString reasoning = {};
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    std::optional<PinnedMail> pinnedMail = {}; ///< not stored, and so out of a model's reach

    /// What the log may say of it: "calendar read".
    QString kind() const { return rawValue(provider) + u' ' + rawValue(actionType); }

    /// A parameter that is a whole number; nothing when it is absent or anything else.
    std::optional<qint64> integer(const QString& key) const;

    QJsonObject toJson() const;
    /// Nothing when a field is missing or holds a name that this version doesn't know.
    static std::optional<ActionRequest> fromJson(const QJsonObject& json);

    bool operator==(const ActionRequest&) const = default;
};
