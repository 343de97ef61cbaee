#pragma once

#include <optional>
#include <QDateTime>
#include <QJsonArray>
#include <QJsonObject>
#include <QUuid>

class JsonReader;

/// What to do with the model's answer.
enum class CommandActionType { paste, showInChat, copyToClipboard };

/// Phrases for the user to say or type, and the prompt that they trigger.
struct CustomVoiceCommand
{
    QUuid id = QUuid::createUuid();
    QString name = {};
    QStringList triggerPhrases = {};
    QString promptTemplate = {}; ///< may contain {{selected_text}}, {{dictated_text}}, and {{app_name}}
    CommandActionType actionType = CommandActionType::paste;
    bool requiresSelectedText = true;
    std::optional<QStringList> targetApps = {}; ///< missing or empty means every application
    bool isEnabled = true;
    bool isBuiltIn = false;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    QDateTime updatedAt = createdAt;

    /// The starter command "Summarize".
    static constexpr QUuid summarizeId{0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 1};

    /// Whether the prompt contains the user's words, and is useless without them.
    bool needsWords() const { return promptTemplate.contains(QStringLiteral("{{dictated_text}}")); }
    /// Returns the name, or a default text if the name is blank.
    QString displayName() const;
    /// Returns a copy that belongs to the user: it has a new ID and new dates, and isn't built in.
    CustomVoiceCommand freshCopy() const;

    QJsonObject toJson() const;
    /// Throws a JsonError that names the first missing or invalid field.
    static CustomVoiceCommand fromJson(const JsonReader& read);
    static QJsonArray listToJson(const QList<CustomVoiceCommand>& commands);
    /// If a command can't be read, throws its JsonError instead of returning the others.
    static QList<CustomVoiceCommand> listFromJson(const QJsonValue& json);
};
