/*
 * Manages a JSON file that either holds the secrets or names the service that has them, never
 * both. Each operation loads the file, decides by its keeper and writes everything back if
 * something changes, so no contents are kept between calls. A file that can't be understood is
 * left alone, and changes to it fail.
 */
#include "platform/linux/secrets/SecretFile.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"

using namespace Qt::StringLiterals;

namespace {
const QString declinedKey = u"keyringDeclined"_s;
} // namespace

// Returns nothing if the file is in charge or unreadable, and an empty name if there's no file
// yet.
std::optional<QString> SecretFile::keyring() const
{
    const Contents contents = load();
    if (contents.keeper == Keeper::file || contents.keeper == Keeper::unreadable)
        return std::nullopt;
    return contents.service;
}

// The service's name must not be empty, because `load` treats a keyring without a name as
// unreadable.
bool SecretFile::chooseKeyring(const QString& service, const QJsonObject& movedSecrets) const
{
    const Contents contents = load();
    if (contents.keeper == Keeper::unreadable || contents.secrets != movedSecrets)
        return false;
    const bool isKnown = contents.keeper == Keeper::keyring;
    // If A is recorded and saving B fails, A stays and this still returns true. Without a recorded
    // keyring, a failed save returns false.
    return (isKnown && contents.service == service) || save({Keeper::keyring, {}, service}) || isKnown;
}

void SecretFile::abandonKeyring() const
{
    // Without this check, the empty contents would overwrite secrets that are in the file.
    if (load().keeper == Keeper::keyring)
        save({Keeper::file});
}

void SecretFile::declineKeyring() const
{
    Contents contents = load();
    if (contents.keeper == Keeper::file && !std::exchange(contents.isKeyringDeclined, true))
        save(contents);
}

Secret SecretFile::read(const QString& account) const
{
    const Contents contents = load();
    if (contents.keeper == Keeper::keyring || contents.keeper == Keeper::unreadable)
        return {.isDamaged = contents.keeper == Keeper::unreadable};
    const QJsonValue value = contents.secrets.value(account);
    // A stored empty string counts as found. Only a missing key doesn't.
    return value.isUndefined() ? Secret{Secret::Status::notFound, {}} : Secret{Secret::Status::found, value.toString()};
}

bool SecretFile::write(const QString& account, const QString& value) const
{
    Contents contents = load();
    if (contents.keeper == Keeper::keyring || contents.keeper == Keeper::unreadable)
        return false;
    contents.keeper = Keeper::file;
    contents.secrets.insert(account, value);
    return save(contents);
}

bool SecretFile::remove(const QString& account) const
{
    Contents contents = load();
    // Only a file that is in charge has secrets here, so a recorded keyring or an unreadable file
    // is never overwritten.
    if (!contents.secrets.contains(account))
        return false;
    contents.secrets.remove(account);
    return save(contents);
}

SecretFile::Contents SecretFile::load() const
{
    try {
        const QJsonObject json = Json::parseObject(readFile(m_path));
        const QString keeper = json.value("keeper"_L1).toString();
        const QString service = json.value("service"_L1).toString();
        if (keeper == "keyring"_L1 && !service.isEmpty())
            return {Keeper::keyring, {}, service};
        if (keeper == "file"_L1 && json.value("secrets"_L1).isObject())
            return {Keeper::file, json.value("secrets"_L1).toObject(), {}, json.value(declinedKey).toBool()};
    } catch (const FileError& error) {
        // Other errors, such as missing permissions, count as unreadable, so that no later write
        // replaces existing secrets.
        if (error.kind == FileError::Kind::notFound)
            return {};
    } catch (const JsonError&) {
    }
    if (!std::exchange(m_hasLoggedUnreadable, true))
        logLine(u"Secrets are unavailable: %1 can't be read"_s.arg(m_path));
    return {Keeper::unreadable};
}

bool SecretFile::save(const Contents& contents) const
{
    // Any keeper except `file` is saved as a keyring, so callers must not pass unreadable
    // contents.
    QJsonObject json = contents.keeper == Keeper::file
                           ? QJsonObject{{u"keeper"_s, u"file"_s}, {u"secrets"_s, contents.secrets}}
                           : QJsonObject{{u"keeper"_s, u"keyring"_s}, {u"service"_s, contents.service}};
    if (contents.isKeyringDeclined)
        json.insert(declinedKey, true);
    try {
        writeFile(m_path, Json::pretty(json), ownerOnly);
        return true;
    } catch (const FileError& error) {
        logLine(u"Failed to store a secret: %1"_s.arg(error.message()));
        return false;
    }
}
