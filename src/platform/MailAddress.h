#pragma once

#include <optional>
#include <QString>

struct MailAddress
{
    QString name = {};
    QString address = {}; ///< empty if the sender didn't give one

    /// "Ann <ann@example.com>", or only the name or the address if the other one is missing.
    QString text() const
    {
        return name.isEmpty() || address.isEmpty() ? name + address : name + QStringLiteral(" <") + address + u'>';
    }

    /// Whether these words refer to this person. Ignores case. "Ann" doesn't match Joanna, and a full address matches
    /// only itself.
    bool isReferredToBy(const QString& name) const;
    /// Whether these words are a full address, not the name of one or more people.
    static bool isComplete(const QString& text);

    /// The form in which addresses are compared, shown, and used, because mail servers treat "ann@Ｅxample．com" like
    /// "ann@example.com". Returns nothing if it isn't an address, or if it contains invisible characters.
    static std::optional<QString> normalized(const QString& address);
    /// Like `normalized`, but for what may be only a part of an address, such as a domain. Returns the text unchanged
    /// if it can't be normalized.
    static QString comparable(const QString& part);

    bool operator==(const MailAddress&) const = default;
};
