#pragma once

#include <optional>
#include <QUuid>

/// A device's UUID as it is sent and stored.
namespace DeviceIdentifier {

/// In upper case.
inline QString text(const QUuid& id)
{
    return id.toString(QUuid::WithoutBraces).toUpper();
}

/// Only the form 8-4-4-4-12, in any letter case.
inline std::optional<QUuid> parse(const QString& written)
{
    const QUuid id = QUuid::fromString(written);
    return text(id) == written.toUpper() ? std::optional(id) : std::nullopt;
}

} // namespace DeviceIdentifier
