/*
 * Owns the user's list of commands: loads it, changes it, and writes it back in the background.
 * Every change to the list ends in save, which rebuilds the cache of enabled commands, requests a
 * write and emits a signal. A single coroutine does the writing, and repeats as long as new
 * changes have been flagged. A damaged file is set aside rather than overwritten, and a failed
 * write is retried later. The built-in commands are added once, guarded by flags in the settings.
 */
#include "commands/CustomCommandManager.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "commands/BuiltInCommands.h"
#include "config/Settings.h"
#include "storage/JsonReader.h"

#include <algorithm>
#include <QFileInfo>
#include <QPointer>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// Leaves a damaged file where it is until its replacement has been written.
bool writeCommands(const QString& path, const QList<CustomVoiceCommand>& commands, bool isFileDamaged)
{
    // The new list goes into a file beside the damaged one, so a failure while writing leaves the
    // damaged file untouched.
    const QString writePath = isFileDamaged ? path + u".new"_s : path;
    try {
        writeFile(writePath, Json::pretty(CustomVoiceCommand::listToJson(commands)), ownerOnly);
        if (isFileDamaged) {
            // The file may already be gone if an earlier attempt set it aside but then failed to
            // move the new one into place.
            if (QFileInfo::exists(path))
                setAside(path);
            moveFile(writePath, path);
        }
        return true;
    } catch (const FileError& error) {
        logLine(u"[CustomCommandManager] Failed to save: "_s + error.message());
        return false;
    }
}
} // namespace

CustomCommandManager& CustomCommandManager::shared()
{
    // Created on first use and never deleted, so references to it stay valid until the program
    // ends.
    static auto* const instance =
        new CustomCommandManager(AppPaths::supportDirectory() + u"/custom-commands.json"_s, Settings::shared().file());
    return *instance;
}

CustomCommandManager::CustomCommandManager(QString path, SettingsFile& settings)
    : m_path(std::move(path)), m_settings(settings)
{
    // The cache and the state depend on what was loaded, so loading comes first. After damage,
    // saving right away sets the old file aside and writes the commands that could be read.
    loadFromDisk();
    refreshEnabledCache();
    updateState();
    if (m_isFileDamaged)
        save();
}

std::optional<CustomVoiceCommand> CustomCommandManager::command(QUuid id) const
{
    const qsizetype index = indexOf(id);
    return index < 0 ? std::nullopt : std::optional(m_commands[index]);
}

void CustomCommandManager::addCommand(const CustomVoiceCommand& command)
{
    m_commands.append(command);
    save();
}

void CustomCommandManager::updateCommand(CustomVoiceCommand command)
{
    const qsizetype index = indexOf(command.id);
    // The command may have been deleted while it was being edited. It isn't added again.
    if (index < 0)
        return;
    command.updatedAt = QDateTime::currentDateTimeUtc();
    m_commands[index] = std::move(command);
    save();
}

void CustomCommandManager::deleteCommand(QUuid id)
{
    m_commands.removeIf([id](const CustomVoiceCommand& command) { return command.id == id; });
    save();
}

std::optional<CustomVoiceCommand> CustomCommandManager::duplicateCommand(QUuid id)
{
    const std::optional<CustomVoiceCommand> original = command(id);
    if (!original)
        return {};
    CustomVoiceCommand copy = original->freshCopy();
    copy.name = qtTrId("customCommands.copyName").arg(copy.name);
    addCommand(copy);
    return copy;
}

void CustomCommandManager::reorderCommand(qsizetype fromIndex, qsizetype toIndex)
{
    // toIndex is a gap between commands, counted before the move, so it may equal the count, which
    // means the end.
    const qsizetype count = m_commands.size();
    if (fromIndex < 0 || fromIndex >= count || toIndex < 0 || toIndex > count || fromIndex == toIndex)
        return;
    // Taking out an earlier command shifts the gap down by one. With A, B, C, D, moving 0 to 3
    // gives B, C, A, D, while moving 3 to 1 needs no correction and gives A, D, B, C.
    m_commands.move(fromIndex, fromIndex < toIndex ? toIndex - 1 : toIndex);
    save();
}

int CustomCommandManager::importCommands(const CommandExportPackage& package)
{
    // Imports work on fresh copies, and commands whose names are already in use are skipped. The
    // result is the number that was really added.
    QList<CustomVoiceCommand> copies;
    std::ranges::transform(package.commands, std::back_inserter(copies), &CustomVoiceCommand::freshCopy);
    return addNewCommands(copies);
}

QByteArray CustomCommandManager::packageForEditor() const
{
    return Json::compact(CommandExportPackage{.commands = m_enabledCommands}.toJson());
}

void CustomCommandManager::prepareBuiltInCommands()
{
    // The starters must come first: the Summarize migration uses up its flag even if it doesn't
    // find the command, and the rewrites are compared with the names that exist by then.
    loadStarterTemplatesIfNeeded();
    migrateSummarizeToShowInChat();
    migrateRewriteCommandsIfNeeded();
}

void CustomCommandManager::loadStarterTemplatesIfNeeded()
{
    // isFirstTime is called first, because it also sets the flag.
    if (!isFirstTime(u"hasLoadedStarterCommands"_s) && !m_commands.isEmpty()) // an empty list gets the commands back
        return;
    QList<CustomVoiceCommand> starters = BuiltInCommands::starters();
    // Starters that the user still has are recognized by their fixed IDs, even if renamed, and
    // aren't added twice.
    starters.removeIf([this](const CustomVoiceCommand& starter) { return indexOf(starter.id) >= 0; });
    m_commands.append(starters);
    save();
    logLine(u"[CustomCommandManager] Loaded %1 starter commands"_s.arg(starters.size()));
}

void CustomCommandManager::migrateSummarizeToShowInChat()
{
    std::optional<CustomVoiceCommand> summarize = command(CustomVoiceCommand::summarizeId);
    // The flag is set at the first call in any case. If the user later chooses pasting again, that
    // choice is kept.
    if (!isFirstTime(u"hasMigratedSummarizeToShowInChat"_s) || !summarize ||
        summarize->actionType != CommandActionType::paste)
        return;
    summarize->actionType = CommandActionType::showInChat;
    updateCommand(*summarize);
    logLine(u"[CustomCommandManager] Migrated Summarize command to showInChat"_s);
}

void CustomCommandManager::migrateRewriteCommandsIfNeeded()
{
    if (!isFirstTime(u"hasLoadedRewriteCommands"_s))
        return;
    if (const int count = addNewCommands(BuiltInCommands::rewrites()))
        logLine(u"[CustomCommandManager] Added %1 rewrite commands"_s.arg(count));
}

qsizetype CustomCommandManager::indexOf(QUuid id) const
{
    const auto found = std::ranges::find(m_commands, id, &CustomVoiceCommand::id);
    return found == m_commands.end() ? -1 : found - m_commands.begin();
}

int CustomCommandManager::addNewCommands(const QList<CustomVoiceCommand>& commands)
{
    // Names are compared in lower case, so "fix grammar" blocks "Fix Grammar".
    QSet<QString> takenNames;
    for (const CustomVoiceCommand& command : allCommands())
        takenNames.insert(command.name.toLower());
    int count = 0;
    for (const CustomVoiceCommand& command : commands) {
        if (!takenNames.contains(command.name.toLower())) {
            m_commands.append(command);
            ++count;
        }
    }
    // Without a new command, nothing is written and no signal is emitted.
    if (count > 0)
        save();
    return count;
}

bool CustomCommandManager::isFirstTime(const QString& flag)
{
    // Asking changes the answer: the first call for a flag returns true and sets it, and later
    // calls return false.
    if (m_settings.value<bool>(flag))
        return false;
    m_settings.setValue(flag, true);
    return true;
}

void CustomCommandManager::refreshEnabledCache()
{
    m_enabledCommands.clear();
    std::ranges::copy_if(allCommands(), std::back_inserter(m_enabledCommands), &CustomVoiceCommand::isEnabled);
}

void CustomCommandManager::loadFromDisk()
{
    // Damage is only noted here. The constructor reacts to it after loading.
    const auto noteDamage = [this](const Error& error) {
        m_isFileDamaged = true;
        logLine(u"[CustomCommandManager] Failed to load: "_s + error.message());
    };
    try {
        const std::optional<QByteArray> text = readFileIfPresent(m_path);
        // A missing file counts as an empty list, not as damage.
        const JsonReader file({{u"commands"_s, text ? Json::parse(*text) : QJsonArray()}});
        for (const QJsonValue command : file.list(u"commands")) {
            // Each command is read on its own, so one that can't be read doesn't cost the user the
            // others.
            try {
                m_commands << CustomVoiceCommand::fromJson(JsonReader(command.toObject()));
            } catch (const JsonError& error) {
                noteDamage(error);
            }
        }
    } catch (const Error& error) {
        noteDamage(error);
    }
}

void CustomCommandManager::save()
{
    refreshEnabledCache();
    // If a write is running, its loop finds this flag and writes once more, so a second coroutine
    // isn't needed.
    m_hasChangesToWrite = true;
    if (!m_isWriting)
        start(writeChanges(), "saving the custom commands");
    Q_EMIT customCommandsChanged();
}

void CustomCommandManager::discardMissing()
{
    try {
        moveToTrash(setAsidePath(m_path));
    } catch (const FileError& error) {
        logLine(u"[CustomCommandManager] Failed to discard the damaged file: "_s + error.message());
    }
    // Also runs after a failure, so that the state again follows from whether a file is still set
    // aside.
    updateState();
}

void CustomCommandManager::updateState()
{
    // A failed write takes precedence over an incomplete list.
    const StoreState state = m_hasWriteFailed      ? StoreState::notSaving
                             : wasSetAside(m_path) ? StoreState::incomplete
                                                   : StoreState::fine;
    // The state is stored before the signal, which is emitted only for a real change.
    if (std::exchange(m_state, state) != state)
        Q_EMIT stateChanged();
}

void CustomCommandManager::tryAgain()
{
    // Makes the delayed retry harmless if another write has succeeded in the meantime.
    if (!m_hasWriteFailed)
        return;
    m_hasChangesToWrite = true;
    if (!m_isWriting)
        start(writeChanges(), "saving the custom commands again");
}

Task<> CustomCommandManager::flush()
{
    // Listeners can still hand in their last edits here. It has to come before the check for a
    // running write, so that these are waited for, too.
    Q_EMIT aboutToFlush();
    tryAgain();
    // Without a running write, the signal might never come. The wait is limited to 30 seconds.
    if (m_isWriting)
        co_await happened(this, &CustomCommandManager::writingEnded, 30s);
}

/// Saves one list at a time, so that an older list never overwrites a newer one. Changes in the meantime are saved
/// afterward.
Task<> CustomCommandManager::writeChanges()
{
    // The manager may be destroyed while the worker is writing. After that, no member may be
    // touched.
    const QPointer self(this);
    m_isWriting = true;
    // Clears the flag before the list is copied, so a change during the write sets it again and
    // causes another round.
    while (std::exchange(m_hasChangesToWrite, false)) {
        // bind_front copies the path and the list, so the worker never shares them with code that
        // changes the commands.
        const bool isWritten = co_await onWorker(std::bind_front(writeCommands, m_path, m_commands, m_isFileDamaged));
        if (!self)
            co_return;
        m_hasWriteFailed = !isWritten;
        // After a failure, the mark stays, and the next attempt again spares the damaged file.
        if (isWritten)
            m_isFileDamaged = false;
        updateState();
    }
    // Reset before the signal, so that a listener that saves something starts a new write.
    m_isWriting = false;
    if (m_hasWriteFailed)
        callAfter(1min, this, [this] { tryAgain(); }); // the disk may have space again
    Q_EMIT writingEnded();
}
