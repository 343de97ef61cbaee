#pragma once

#include "platform/SecretStore.h"

#include <QJsonObject>

/// Remembers where this machine keeps its secrets, and holds them when that is here and not in the keyring. The first
/// secret that is stored decides; from then on nothing moves, so that no secret seems lost when a keyring comes or
/// goes.
class SecretFile
{
public:
    explicit SecretFile(QString path) : m_path(std::move(path)) {}

    /// Secrets are in the keyring, or still can go there.
    bool allowsKeyring() const;
    /// Remembers that secrets are in the keyring; false when they are here, or that can't be written down.
    bool chooseKeyring() const;

    Secret read(const QString& account) const;
    bool write(const QString& account, const QString& value) const;
    bool remove(const QString& account) const;

private:
    enum class Keeper { undecided, keyring, file, unreadable };

    struct Contents
    {
        Keeper keeper = Keeper::undecided;
        QJsonObject secrets = {};
    };

    Contents load() const;
    bool save(const Contents& contents) const;

    QString m_path;
    mutable bool m_toldUnreadable = false;
};
