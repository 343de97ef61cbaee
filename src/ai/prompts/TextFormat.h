#pragma once

#include <QString>

/// The kind of text that the model should write.
struct TextFormat
{
    enum Kind {
        translation,
        email,
        message,
        slack,
        terminal,
        code,
        notes,
        defaultFormat,
        /// The request is a complete prompt, so no instruction is put around it.
        rawPrompt,
    };

    Kind kind;
    /// The target language of a translation, as the user named it.
    QString targetLanguage;

    TextFormat(Kind kind, QString targetLanguage = {}) : kind(kind), targetLanguage(std::move(targetLanguage)) {}

    /// The name under which the kind is stored: "email".
    QString name() const;

    /// Whether the answer may be long and take a while.
    bool isLongTask() const { return kind == code || kind == rawPrompt; }

    bool operator==(const TextFormat&) const = default;
};
