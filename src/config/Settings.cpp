/*
 * Connects the stored settings with the API keys, which are in the keychain instead of the
 * settings file. Reading a key goes through apiKey(), which cleans up the value, and apiKeys()
 * remembers which providers have none. setApiKey() keeps that memory correct and announces the
 * change. The other functions interpret stored values, such as a provider number that can't be
 * used.
 */
#include "config/Settings.h"

#include "base/AppPaths.h"
#include "base/EnumTable.h"
#include "base/Log.h"

#include <QUrl>

using namespace Qt::StringLiterals;

namespace {
// A name that is empty after trimming is rejected, and the old one stays without a signal.
bool updateName(Setting<QString>& setting, const QString& name)
{
    const QString trimmed = name.trimmed();
    if (trimmed.isEmpty())
        return false;
    setting.set(trimmed);
    return true;
}
} // namespace

Settings& Settings::shared()
{
    static auto* const instance = new Settings(AppPaths::settingsFile(), KeychainManager::shared());
    return *instance;
}

Settings::Settings(QString path, KeychainManager& keychain) : m_file(std::move(path)), m_keychain(keychain) {}

// Empty for this computer, so a base URL with the host "studio" gives "studio", but "localhost"
// gives nothing.
QString Settings::otherOllamaHost() const
{
    const QString host = QUrl(ollamaBaseURL()).host();
    const bool isLocalhost = host == "localhost"_L1 || host == "::1"_L1 || host.startsWith("127."_L1);
    return isLocalhost ? QString() : host;
}

bool Settings::isProviderChoiceLost() const
{
    const QString key = u"aiProvider"_s;
    // After a reset, a missing key may have been a choice. This ends as soon as a provider is
    // stored again.
    return isUnreadable(key) || (m_file.wasReset() && !m_file.contains(key));
}

bool Settings::isJudgeChoiceLost() const
{
    return isUnreadable(u"judgeProvider"_s);
}

/// Whether this choice is stored but unusable: this version doesn't know the value, or the key is damaged.
bool Settings::isUnreadable(const QString& provider) const
{
    // The default of -1 is no provider's number, so a value of the wrong type counts as
    // unreadable, just like a number that is too high.
    return m_file.contains(provider) ? !aiProviderFrom(m_file.value(provider, -1)) : m_file.hasDamagedKey(provider);
}

Task<Secret> Settings::apiKey(AIProvider provider)
{
    const Secret none{Secret::Status::notFound, {}};
    const QString account = info(provider).keyAccount.toString();
    if (account.isEmpty())
        co_return none;
    Secret secret = co_await m_keychain.retrieve(account);
    secret.value = secret.value.trimmed();
    // A stored key of nothing but whitespace counts as not found. Other statuses are passed on, so
    // that an unavailable key isn't mistaken for a missing one.
    const bool isEmpty = secret.status == Secret::Status::found && secret.value.isEmpty();
    co_return isEmpty ? none : secret;
}

Task<QMap<AIProvider, QString>> Settings::apiKeys()
{
    QMap<AIProvider, QString> keys;
    for (const AIProviderInfo& each : aiProviders) {
        if (m_providersWithoutKey.contains(each.provider))
            continue;
        // If a key is saved during the read, the count differs afterwards, say 4 instead of 3.
        // "Not found" is outdated then and must not be remembered. An unavailable key isn't
        // remembered either, so the next call tries again.
        const int changes = m_keyChangeCount;
        const Secret key = co_await apiKey(each.provider);
        if (key.status == Secret::Status::found)
            keys.insert(each.provider, key.value);
        else if (key.status == Secret::Status::notFound && changes == m_keyChangeCount)
            m_providersWithoutKey.insert(each.provider);
    }
    co_return keys;
}

Task<bool> Settings::setApiKey(QString key, AIProvider provider)
{
    const QString account = info(provider).keyAccount.toString();
    // API keys don't contain whitespace, but one that was copied from an email or a terminal may have line breaks.
    const QString value = key.simplified().remove(u' ');
    if (account.isEmpty())
        co_return false;
    // An empty key means that the stored one should be removed.
    if (value.isEmpty()) {
        // Removing also fails if there was nothing to remove. That's a success if the key is
        // really absent, but nothing has changed, so no signal is sent.
        if (!co_await m_keychain.remove(account))
            co_return (co_await apiKey(provider)).status == Secret::Status::notFound;
    } else if (!co_await m_keychain.save(account, value)) {
        logLine(u"[Quorin] Failed to save API key for %1"_s.arg(info(provider).displayName));
        co_return false;
    }
    // The count and the set are updated before the signal, so that a receiver that calls apiKeys()
    // right away gets the new key.
    ++m_keyChangeCount;
    m_providersWithoutKey.erase(provider);
    Q_EMIT apiKeyChanged(provider);
    co_return true;
}

bool Settings::judgePathEnabled(JudgmentPath path) const
{
    constexpr auto paths = enumTable<JudgmentPath, Setting<bool> Settings::*>({
        {JudgmentPath::rewrite, &Settings::judgePathRewrite},
        {JudgmentPath::chat, &Settings::judgePathChat},
        {JudgmentPath::codeGen, &Settings::judgePathCodeGen},
        {JudgmentPath::organizer, &Settings::judgePathOrganizer},
        {JudgmentPath::screenshot, &Settings::judgePathScreenshot},
    });
    // The main switch overrides the switch of each feature. The table gives the member, and the
    // last parentheses read its value.
    return judgeEnabled() && (this->*paths[int(path)])();
}

bool Settings::updateCasualName(const QString& name)
{
    return updateName(casualName, name);
}

bool Settings::updateFormalName(const QString& name)
{
    return updateName(formalName, name);
}
