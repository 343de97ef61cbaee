#pragma once

#include "platform/SecretStore.h"

#include <QJsonObject>

/// Remembers where this machine keeps its secrets, so that none seems lost when the keyring is gone, and holds them
/// until there is one.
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

    /// All that are here.
    QJsonObject secrets() const { return load().secrets; }
    /// The keyring has got these: they go from here. False when others have come meanwhile.
    bool giveToKeyring(const QJsonObject& secrets) const;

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
