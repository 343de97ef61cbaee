#pragma once

#include "commands/CustomVoiceCommand.h"

#include <QListWidget>

/// The list of commands. Users can change the order by dragging a row, but can't drop anything from outside.
class CommandListView : public QListWidget
{
    Q_OBJECT

public:
    CommandListView();

    /// Selects the command with this ID or, if it's gone, the one that took its place. Doesn't send `commandChosen`,
    /// because the user didn't choose it.
    void setCommands(const QList<CustomVoiceCommand>& commands, std::optional<QUuid> selected);
    std::optional<QUuid> selectedId() const;

Q_SIGNALS:
    void commandChosen();
    /// `toIndex` is the gap that the row moves to, counted before the move.
    void commandMoved(int fromIndex, int toIndex);

private:
    bool m_isUpdating = false;
};
