#pragma once

#include "actions/ActionTerms.h"
#include "actions/NumberedLists.h"

#include <QDateTime>
#include <QJsonObject>
#include <QMap>
#include <QUuid>

class JsonReader;

using ActionParameters = QMap<QString, QString>;

/// An action that was proposed by a model, a command, or a workflow.
struct ActionRequest
{
    QUuid id = QUuid::createUuid();
    ActionProviderType provider = {};
    ActionType actionType = {};
    ActionParameters parameters = {};
    QString reasoning = {};
    QDateTime createdAt = QDateTime::currentDateTimeUtc();

    // Only Quorin sets these fields. They aren't stored, and a model's answer can't contain them.
    NumberedLists lists = {};   ///< the lists that numbers in the parameters refer to
    QString knownText = {};     ///< what the user has said and seen in the chat, to recognize invented addresses
    QStringList writtenTo = {}; ///< the addresses that this chat has already written to
    /// Why the user may not want this, in sentences for them. If there are any, Quorin asks before it changes anything.
    QStringList doubts = {};

    /// A description for the log: "calendar read".
    QString kind() const { return rawValue(provider) + u' ' + rawValue(actionType); }

    /// Returns a parameter if it's an integer, or nothing if it's missing or anything else.
    std::optional<qint64> integer(const QString& key) const;

    QJsonObject toJson() const;
    /// Throws a JsonError if a field is missing or contains an unknown name.
    static ActionRequest fromJson(const JsonReader& read);

    bool operator==(const ActionRequest&) const = default;
};
