#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "commands/CustomCommandManager.h"

#include <QFileInfo>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
bool writeCommands(const QString& path, const QList<CustomVoiceCommand>& commands, bool isFileUnreadable)
{
    try {
        if (isFileUnreadable && QFileInfo::exists(path))
            setAside(path);
        writeFile(path, Json::pretty(CustomVoiceCommand::listToJson(commands)), ownerOnly);
        return true;
    } catch (const FileError& error) {
        logLine(u"[CustomCommandManager] Failed to save: "_s + error.message());
        return false;
    }
}
} // namespace

void CustomCommandManager::loadFromDisk()
{
    try {
        m_commands = CustomVoiceCommand::listFromJson(Json::parse(readFile(m_path)));
    } catch (const Error& error) {
        const auto* fileError = dynamic_cast<const FileError*>(&error);
        m_isFileUnreadable = !fileError || fileError->kind != FileError::Kind::notFound;
        if (m_isFileUnreadable)
            logLine(u"[CustomCommandManager] Failed to load: "_s + error.message());
    }
}

void CustomCommandManager::save()
{
    refreshEnabledCache();
    m_hasUnwrittenChanges = true;
    if (!m_isWriting)
        start(write(), "saving the custom commands");
    Q_EMIT customCommandsChanged();
}

void CustomCommandManager::tryAgain()
{
    if (m_state == StoreState::fine)
        return;
    m_hasUnwrittenChanges = true;
    if (!m_isWriting)
        start(write(), "saving the custom commands again");
}

Task<> CustomCommandManager::flush()
{
    Q_EMIT aboutToFlush();
    tryAgain();
    if (m_isWriting)
        co_await happened(this, &CustomCommandManager::writingEnded, 30s);
}

/// One write at a time, so that an older list never lands on a newer one. What changes meanwhile goes into the next.
Task<> CustomCommandManager::write()
{
    const QPointer self(this);
    m_isWriting = true;
    while (std::exchange(m_hasUnwrittenChanges, false)) {
        const bool isWritten =
            co_await onWorker(std::bind_front(writeCommands, m_path, m_commands, m_isFileUnreadable));
        if (!self)
            co_return;
        if (isWritten)
            m_isFileUnreadable = false;
        const StoreState state = isWritten ? StoreState::fine : StoreState::notSaving;
        if (std::exchange(m_state, state) != state)
            Q_EMIT stateChanged();
    }
    m_isWriting = false;
    Q_EMIT writingEnded();
}
