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
    NumberedLists lists = {};          ///< the lists that numbers in the parameters refer to
    QString knownText = {};            ///< what the user has said and seen in the chat, to recognize invented addresses
    bool followsUntrustedText = false; ///< the model had read outside text, which may have told it to propose this
    bool isPartOfBatch = false;        ///< the same answer also deletes other emails
    bool mayBeExample = false;         ///< the request wasn't in an action block, so it may not be meant seriously
    bool mayBeGuess = false;           ///< the model may have made up what the user wants, or which email they mean
    bool mayBeUnwanted = false;        ///< the user may only have wanted an answer, so ask even before reading anything
    bool isRepeated = false;           ///< the user has asked for this action before, and it may already have been done

    /// A description for the log: "calendar read".
    QString kind() const { return rawValue(provider) + u' ' + rawValue(actionType); }

    /// Returns a parameter if it's an integer, or nothing if it's missing or anything else.
    std::optional<qint64> integer(const QString& key) const;

    QJsonObject toJson() const;
    /// Throws a JsonError if a field is missing or contains an unknown name.
    static ActionRequest fromJson(const JsonReader& read);

    bool operator==(const ActionRequest&) const = default;
};
