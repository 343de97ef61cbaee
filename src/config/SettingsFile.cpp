#include "config/SettingsFile.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {
/// Empty when there is no such file. One that can't be read is set aside, or the next change would replace it.
QJsonObject load(const QString& path)
{
    try {
        return Json::parseObject(readFile(path));
    } catch (const FileError& error) {
        if (error.kind == FileError::Kind::notFound)
            return {};
    } catch (const JsonError&) {
    }
    try {
        setAside(path);
    } catch (const FileError& error) {
        logLine(u"[Quorin] Failed to set a damaged file aside: "_s + error.message());
    }
    return {};
}
} // namespace

SettingsFile::SettingsFile(QString path) : m_path(std::move(path)), m_values(load(m_path))
{
    m_pending.setSingleShot(true);
    m_pending.setInterval(500ms);
    m_pending.callOnTimeout([this] { flush(); });
}

void SettingsFile::store(const QString& key, const QJsonValue& value)
{
    m_values.insert(key, value);
    m_isChanged = true;
    m_pending.start();
    Q_EMIT changed(key);
}

void SettingsFile::flush()
{
    if (!m_isChanged)
        return;
    m_pending.stop();
    try {
        writeFile(m_path, Json::pretty(m_values), ownerOnly);
        m_isChanged = false;
    } catch (const FileError& error) {
        logLine(u"[Quorin] Failed to save the settings: "_s + error.message());
    }
}
