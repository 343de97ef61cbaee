#pragma once

#include "platform/linux/secrets/Keyring.h"
#include "platform/SecretStore.h"

#include <QJsonObject>

/// Remembers where this machine keeps its secrets, so that none seems lost when the keyring is gone, and holds them
/// until there is one.
class SecretFile
{
public:
    explicit SecretFile(QString path) : m_path(std::move(path)) {}

    /// Secrets are in a keyring, or still can go there.
    bool allowsKeyring() const;
    Keyring::Home home() const;
    /// Remembers that secrets are in this service's keyring; false when they are here, or that can't be written down.
    bool chooseKeyring(const QString& service) const;
    /// There is none any more: new secrets are kept here.
    void leaveKeyring() const;

    Secret read(const QString& account) const;
    bool write(const QString& account, const QString& value) const;
    bool remove(const QString& account) const;

    /// All that are here.
    QJsonObject secrets() const { return load().secrets; }
    /// This service's keyring has got these: they go from here. False when others have come meanwhile.
    bool giveToKeyring(const QJsonObject& secrets, const QString& service) const;

private:
    enum class Keeper { undecided, keyring, file, unreadable };

    struct Contents
    {
        Keeper keeper = Keeper::undecided;
        QJsonObject secrets = {};
        QString service = {}; ///< of the keyring; earlier versions didn't note it
    };

    Contents load() const;
    bool save(const Contents& contents) const;

    QString m_path;
    mutable bool m_toldUnreadable = false;
};
