#pragma once

#include <optional>
#include <QDateTime>
#include <QStringList>

/// What the user has set up in Thunderbird. Its files are only ever read.
struct ThunderbirdProfile
{
    struct Inbox
    {
        QString mbox;    ///< "INBOX" of a server, "Inbox" where the mails lie only here; beside it lies its index
        QString address; ///< of the account; empty where several share the inbox
    };

    QString folder;
    QStringList command; ///< starts this Thunderbird
    QString outbox;      ///< a folder outside the profile in which it can read files
    QList<Inbox> inboxes;

    /// Whether the user has ever started a Thunderbird.
    static bool isAny();
    /// The one that opens by itself, of several with an inbox the one used last.
    static std::optional<ThunderbirdProfile> inUse();

    /// Since when no Thunderbird has it open; nothing while one has.
    std::optional<QDateTime> closedSince() const;
    /// When an inbox has last changed; invalid while none is stored.
    QDateTime lastDelivery() const;
};
