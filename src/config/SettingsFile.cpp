/*
 * Loads the settings into a JSON object on construction and answers reads from that object alone.
 * A change goes into memory first, starts a timer, and is announced with `changed`; `flush` writes
 * the whole object when the timer fires or when it's called directly. A file that can't be read or
 * parsed is replaced by an object that holds only a marker, which later saves carry into the new
 * file.
 */
#include "config/SettingsFile.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"

#include <algorithm>
#include <numeric>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {
constexpr auto begunAnewKey = "isBegunAnew"_L1;

/// If the file can't be read, it's set aside. Otherwise, the next change would overwrite it.
QJsonObject load(const QString& path)
{
    const QJsonObject startedOver{{begunAnewKey, true}};
    try {
        return Json::parseObject(readFile(path));
    } catch (const FileError& error) {
        // The file may have been set aside in an earlier session that never saved a new one.
        if (error.kind == FileError::Kind::notFound)
            return wasSetAside(path) ? startedOver : QJsonObject();
    } catch (const JsonError&) {
    }
    try {
        setAside(path);
    } catch (const FileError& error) {
        logLine(u"Failed to set a damaged file aside: "_s + error.message());
    }
    return startedOver;
}
} // namespace

SettingsFile::SettingsFile(QString path) : m_path(std::move(path)), m_values(load(m_path))
{
    m_saveTimer.callOnTimeout([this] { flush(); });
}

bool SettingsFile::wasReset() const
{
    return value<bool>(begunAnewKey);
}

bool SettingsFile::hasDamagedKey(const QString& key) const
{
    // Counts the positions that differ and wants exactly one: for `ragEnabled`, a stored
    // `ragEnabldd` counts 1 and matches, while the intact key counts 0 and doesn't. Sizes are
    // compared first because `inner_product` reads as many characters from `stored` as `key` has.
    return std::ranges::any_of(m_values.keys(), [&](const QString& stored) {
        return stored.size() == key.size() &&
               std::inner_product(key.begin(), key.end(), stored.begin(), 0, std::plus{}, std::not_equal_to{}) == 1;
    });
}

void SettingsFile::store(const QString& key, const QJsonValue& value)
{
    m_values.insert(key, value);
    m_hasUnsavedChanges = true;
    m_saveTimer.start(500ms);
    Q_EMIT changed(key);
}

void SettingsFile::flush()
{
    if (!m_hasUnsavedChanges)
        return;
    m_saveTimer.stop();
    try {
        writeFile(m_path, Json::pretty(m_values), ownerOnly);
        // Only reached if `writeFile` didn't throw, so the next `flush` after a failure tries
        // again.
        m_hasUnsavedChanges = false;
        m_hasSavingFailed = false;
    } catch (const FileError& error) {
        logLine(u"Failed to save the settings: "_s + error.message());
        m_saveTimer.start(1min); // the disk may have space again
        if (!std::exchange(m_hasSavingFailed, true))
            Q_EMIT savingFailed(error.message());
    }
}
