#pragma once

#include "commands/CustomCommandManager.h"
#include "config/SettingsFile.h"
#include "support/Await.h"

#include <QTemporaryDir>

/// A store with its own folder.
struct Commands
{
    ~Commands() { await(store->flush()); }

    /// Reads the file again, as the program does when it starts.
    void reopen()
    {
        await(store->flush());
        store.emplace(path, settings);
    }

    QStringList names() const
    {
        QStringList names;
        for (const CustomVoiceCommand& command : store->allCommands())
            names.append(command.name);
        return names;
    }

    CustomVoiceCommand at(qsizetype index) const { return store->allCommands().at(index); }

    QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("custom-commands.json"));
    SettingsFile settings{folder.filePath(QStringLiteral("settings.json"))};
    std::optional<CustomCommandManager> store{std::in_place, path, settings};
};
