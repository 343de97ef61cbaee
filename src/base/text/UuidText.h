#pragma once

#include <optional>
#include <QUuid>

/// The format for storing and sending an ID: uppercase, without braces.
inline QString uuidText(const QUuid& id)
{
    return id.toString(QUuid::WithoutBraces).toUpper();
}

/// Only accepts the form 8-4-4-4-12 in uppercase or lowercase. Qt's own parser also accepts braces, and ignores
/// whatever follows.
inline std::optional<QUuid> exactUuid(const QString& text)
{
    const QUuid id = QUuid::fromString(text);
    return uuidText(id) == text.toUpper() ? std::optional(id) : std::nullopt;
}
