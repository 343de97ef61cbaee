#pragma once

#include <optional>
#include <QDateTime>
#include <QJsonArray>
#include <QJsonObject>
#include <QUuid>

class JsonReader;

/// What happens with the model's answer.
enum class CommandActionType { paste, showInChat, copyToClipboard };

/// Phrases that the user says or types, and the prompt that they stand for.
struct CustomVoiceCommand
{
    QUuid id = QUuid::createUuid();
    QString name = {};
    QStringList triggerPhrases = {};
    QString promptTemplate = {}; ///< may hold {{selected_text}}, {{dictated_text}} and {{app_name}}
    CommandActionType actionType = CommandActionType::paste;
    bool requiresSelectedText = true;
    std::optional<QStringList> targetApps = {}; ///< absent or empty: every application
    bool isEnabled = true;
    bool isBuiltIn = false;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    QDateTime updatedAt = createdAt;

    /// The starter command "Summarize".
    static constexpr QUuid summarizeId{0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 1};

    /// Whether the prompt holds the user's words, without which it means nothing.
    bool needsWords() const { return promptTemplate.contains(QStringLiteral("{{dictated_text}}")); }
    /// Never blank.
    QString displayName() const;
    /// The same command as a new one of the user's: with its own identifier and dates, and not built in.
    CustomVoiceCommand freshCopy() const;

    QJsonObject toJson() const;
    /// Throws a JsonError that names the first member that is missing or wrong.
    static CustomVoiceCommand fromJson(const JsonReader& read);
    static QJsonArray listToJson(const QList<CustomVoiceCommand>& commands);
    /// All or nothing: throws the JsonError of the first that can't be read.
    static QList<CustomVoiceCommand> listFromJson(const QJsonValue& json);
};
