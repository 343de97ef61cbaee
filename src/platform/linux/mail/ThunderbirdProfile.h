#pragma once

#include <optional>
#include <QDateTime>
#include <QStringList>

/// What the user has set up in Thunderbird. Its files are never changed.
struct ThunderbirdProfile
{
    struct Inbox
    {
        QString mbox;    ///< "INBOX" on a server, otherwise "Inbox"; its index is next to it
        QString address; ///< the account's address; empty if several accounts share the inbox
    };

    QString folder;
    QStringList command; ///< the command that starts this Thunderbird
    QString outbox;      ///< a folder outside the profile where Thunderbird can read files
    QList<Inbox> inboxes;

    /// Whether the user has ever started Thunderbird.
    static bool anyExists();
    /// The profile that opens by default. If there are several with an inbox, it's the one that was used last.
    static std::optional<ThunderbirdProfile> inUse();

    /// When Thunderbird last stopped using this profile. Returns nothing if it's using the profile now.
    std::optional<QDateTime> closedSince() const;
    /// When an inbox last changed. Invalid if there are no inboxes yet.
    QDateTime lastDelivery() const;
};
