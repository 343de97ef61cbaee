#pragma once

#include "platform/linux/secrets/Keyring.h"
#include "platform/SecretStore.h"

#include <optional>
#include <QJsonObject>

/// Remembers where this machine keeps its secrets, so that none seems lost when the keyring is gone, and holds them
/// until there is one.
class SecretFile
{
public:
    explicit SecretFile(QString path) : m_path(std::move(path)) {}

    /// Nothing when new secrets are kept here, or nobody can tell.
    std::optional<Keyring::Home> keyring() const;
    /// Remembers that secrets are in this service's keyring, `moved` ones from here among them. False when others are
    /// here, or that can't be written down.
    bool chooseKeyring(const QString& service, const QJsonObject& moved = {}) const;
    /// There is none any more: new secrets are kept here.
    void leaveKeyring() const;
    /// The user wants none to be made for the secrets that are here, also in later sessions.
    void declineKeyring() const;
    bool isKeyringDeclined() const { return load().isKeyringDeclined; }

    Secret read(const QString& account) const;
    bool write(const QString& account, const QString& value) const;
    bool remove(const QString& account) const;

    /// All that are here.
    QJsonObject secrets() const { return load().secrets; }

private:
    enum class Keeper { undecided, keyring, file, unreadable };

    struct Contents
    {
        Keeper keeper = Keeper::undecided;
        QJsonObject secrets = {};
        QString service = {}; ///< of the keyring; earlier versions didn't note it
        bool isKeyringDeclined = false;
    };

    Contents load() const;
    bool save(const Contents& contents) const;

    QString m_path;
    mutable bool m_toldUnreadable = false;
};
