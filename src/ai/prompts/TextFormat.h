#pragma once

#include <QString>

/// What kind of text is asked for.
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
        /// The request is a complete prompt: no instruction is put around it.
        rawPrompt,
    };

    Kind kind;
    /// Of a translation, as the user named it.
    QString targetLanguage;

    TextFormat(Kind kind, QString targetLanguage = {}) : kind(kind), targetLanguage(std::move(targetLanguage)) {}

    /// The kind as stored text: "email".
    QString name() const;

    /// Whether the answer may be long, and take long.
    bool isLongTask() const { return kind == code || kind == rawPrompt; }

    bool operator==(const TextFormat&) const = default;
};
