#pragma once

#include <optional>
#include <QUuid>

/// As it is stored and sent: in upper case, without braces.
inline QString uuidText(const QUuid& id)
{
    return id.toString(QUuid::WithoutBraces).toUpper();
}

/// Only the form 8-4-4-4-12, in any letter case. Qt's own parser also takes braces, and ignores what follows.
inline std::optional<QUuid> exactUuid(const QString& text)
{
    const QUuid id = QUuid::fromString(text);
    return uuidText(id) == text.toUpper() ? std::optional(id) : std::nullopt;
}
