#pragma once

#include <optional>
#include <QString>

struct MailAddress
{
    QString name = {};
    QString address = {}; ///< empty for a sender who gave none

    /// "Ann <ann@example.com>", or the one of the two that is there.
    QString text() const
    {
        return name.isEmpty() || address.isEmpty() ? name + address : name + QStringLiteral(" <") + address + u'>';
    }

    /// Whether words in any letter case name them. "Ann" isn't Joanna, and a whole address means only itself.
    bool isMeantBy(const QString& words) const;
    /// Whether words name a single address, not everybody of that name.
    static bool isWhole(const QString& words);

    /// The one spelling in which an address is judged, shown and used: mail servers take "ann@Ｅxample．com" for
    /// "ann@example.com". Nothing when it is no address, or holds something that can't be seen.
    static std::optional<QString> normalized(const QString& address);
    /// `normalized` for what may be only a part of an address, such as a domain. What has no normal form stays.
    static QString comparable(const QString& part);

    bool operator==(const MailAddress&) const = default;
};
