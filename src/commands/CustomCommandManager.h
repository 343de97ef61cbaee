#pragma once

#include "base/StoreState.h"
#include "base/Task.h"
#include "commands/CommandExportPackage.h"

class SettingsFile;

/// The user's commands, in the order in which they're tried. Changes take effect immediately, and are saved on a worker
/// thread, so it's fine to change a command on every keystroke.
class CustomCommandManager : public QObject
{
    Q_OBJECT

public:
    static CustomCommandManager& shared();
    /// Reads the file. If something in the file can't be read, sets the file aside, and saves the rest to a new one.
    CustomCommandManager(QString path, SettingsFile& settings);

    const QList<CustomVoiceCommand>& allCommands() const { return m_commands; }
    const QList<CustomVoiceCommand>& enabledCommands() const { return m_enabledCommands; }
    std::optional<CustomVoiceCommand> command(QUuid id) const;

    void addCommand(const CustomVoiceCommand& command);
    /// Does nothing if the command is no longer in the list.
    void updateCommand(CustomVoiceCommand command);
    void deleteCommand(QUuid id);
    /// Adds a copy at the end, and returns it.
    std::optional<CustomVoiceCommand> duplicateCommand(QUuid id);
    /// `toIndex` is the gap that the command moves to, counted before the move: 0 is above the first command.
    void reorderCommand(qsizetype fromIndex, qsizetype toIndex);

    /// Adds the commands whose names aren't taken yet, ignoring case, and returns how many were added.
    int importCommands(const CommandExportPackage& package);
    CommandExportPackage exportAllCommands() const { return {.commands = m_commands}; }
    /// Returns the enabled commands as a package in compact JSON, for an editor's extension.
    QByteArray packageForEditor() const;

    /// Call this when Quorin starts. Adds the starter commands, and updates older ones. The settings remember which
    /// steps have been done. If the list is empty, the starter commands are added again.
    void prepareBuiltInCommands();

    StoreState state() const { return m_state; }
    /// Saves changes that couldn't be saved before.
    void tryAgain();
    /// Moves the file that was set aside to the trash.
    void discardMissing();
    /// Finishes when all changes have been saved, or saving has failed.
    Task<> flush();

Q_SIGNALS:
    void customCommandsChanged();
    void stateChanged();
    void writingEnded();
    /// This is the last opportunity to save what the user is typing.
    void aboutToFlush();

private:
    qsizetype indexOf(QUuid id) const;
    int addNewCommands(const QList<CustomVoiceCommand>& commands);
    void loadStarterTemplatesIfNeeded();
    void migrateSummarizeToShowInChat();
    void migrateRewriteCommandsIfNeeded();
    bool isFirstTime(const QString& flag);
    void loadFromDisk();
    void refreshEnabledCache();
    void save();
    void updateState();
    Task<> writeChanges();

    const QString m_path;
    SettingsFile& m_settings;
    QList<CustomVoiceCommand> m_commands;
    QList<CustomVoiceCommand> m_enabledCommands;
    StoreState m_state = StoreState::fine;
    bool m_isFileDamaged = false;
    bool m_hasWriteFailed = false;
    bool m_hasChangesToWrite = false;
    bool m_isWriting = false;
};
