#pragma once

#include "actions/ActionTerms.h"
#include "actions/NumberedLists.h"

#include <QDateTime>
#include <QJsonObject>
#include <QMap>
#include <QUuid>

class JsonReader;

using ActionParameters = QMap<QString, QString>;

/// One action that a model, a command or a workflow proposes.
struct ActionRequest
{
    QUuid id = QUuid::createUuid();
    ActionProviderType provider = {};
    ActionType actionType = {};
    ActionParameters parameters = {};
    QString reasoning = {};
    QDateTime createdAt = QDateTime::currentDateTimeUtc();

    // Not stored, and so out of a model's reach.
    NumberedLists lists = {};        ///< a number among the parameters counts in these
    bool followsOutsideText = false; ///< the model that proposes it had a text before it that may give orders
    bool isOneOfSeveral = false;     ///< the same answer deletes other mails, too
    bool mayBeExample = false;       ///< no block says that it is an order
    bool isRepeated = false;         ///< the user has given this order before, and it may have been carried out then

    /// What the log may say of it: "calendar read".
    QString kind() const { return rawValue(provider) + u' ' + rawValue(actionType); }

    /// A parameter that is a whole number; nothing when it is absent or anything else.
    std::optional<qint64> integer(const QString& key) const;

    QJsonObject toJson() const;
    /// Throws a JsonError when a field is missing or holds a name that this version doesn't know.
    static ActionRequest fromJson(const JsonReader& read);

    bool operator==(const ActionRequest&) const = default;
};
