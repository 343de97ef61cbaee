#pragma once

#include "base/StoreState.h"
#include "base/Task.h"
#include "commands/CommandExportPackage.h"

class SettingsFile;

/// The user's commands, in the order in which they are tried. A change counts at once and is written on a worker, so
/// that it may come with every key.
class CustomCommandManager : public QObject
{
    Q_OBJECT

public:
    static CustomCommandManager& shared();
    /// Reads the file. One that holds anything unreadable is set aside, and a new one written with the rest.
    CustomCommandManager(QString path, SettingsFile& settings);

    const QList<CustomVoiceCommand>& allCommands() const { return m_commands; }
    const QList<CustomVoiceCommand>& enabledCommands() const { return m_enabledCommands; }
    std::optional<CustomVoiceCommand> command(QUuid id) const;

    void addCommand(const CustomVoiceCommand& command);
    /// Does nothing for a command that is no longer in the list.
    void updateCommand(CustomVoiceCommand command);
    void deleteCommand(QUuid id);
    /// Appends a copy and returns it.
    std::optional<CustomVoiceCommand> duplicateCommand(QUuid id);
    /// `toIndex` is the gap in the list before the move: 0 is above the first command, the count below the last.
    void reorderCommand(qsizetype fromIndex, qsizetype toIndex);

    /// Adds those whose names are new, in any letter case, and returns how many.
    int importCommands(const CommandExportPackage& package);
    CommandExportPackage exportAllCommands() const { return {.commands = m_commands}; }
    /// The enabled commands as a package in compact JSON, for an editor's extension.
    QByteArray servedPackage() const;

    /// For the start: adds the starter commands and brings older ones up to date. Each step is remembered in the
    /// settings; the starters also refill an empty list.
    void prepareBuiltInCommands();

    StoreState state() const { return m_state; }
    /// Writes what couldn't be written before.
    void tryAgain();
    /// Moves what was set aside to the trash.
    void discardMissing();
    /// Ends when all changes are in the file, or have failed to get there.
    Task<> flush();

Q_SIGNALS:
    void customCommandsChanged();
    void stateChanged();
    void writingEnded();
    /// The last moment to store what is still being typed.
    void aboutToFlush();

private:
    qsizetype indexOf(QUuid id) const;
    int addThoseWithNewNames(const QList<CustomVoiceCommand>& commands);
    void loadStarterTemplatesIfNeeded();
    void migrateSummarizeToShowInChat();
    void migrateRewriteCommandsIfNeeded();
    bool isFirstTime(const QString& flag);
    void loadFromDisk();
    void refreshEnabledCache();
    void save();
    void updateState();
    Task<> write();

    const QString m_path;
    SettingsFile& m_settings;
    QList<CustomVoiceCommand> m_commands;
    QList<CustomVoiceCommand> m_enabledCommands;
    StoreState m_state = StoreState::fine;
    bool m_isFileDamaged = false;
    bool m_hasWriteFailed = false;
    bool m_hasUnwrittenChanges = false;
    bool m_isWriting = false;
};
