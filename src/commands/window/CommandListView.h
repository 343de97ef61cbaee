#pragma once

#include "commands/CustomVoiceCommand.h"

#include <QListWidget>

/// The list of commands. Users can change the order by dragging a row, but can't drop anything from outside.
class CommandListView : public QListWidget
{
    Q_OBJECT

public:
    CommandListView();

    /// Selects the wanted command or, if it's gone, the one that took its place. This doesn't count as the user's
    /// choice.
    void setCommands(const QList<CustomVoiceCommand>& commands, std::optional<QUuid> selected);
    std::optional<QUuid> selectedId() const;

Q_SIGNALS:
    void commandChosen();
    /// `toIndex` is the gap that the row moves to, counted before the move.
    void commandMoved(int fromIndex, int toIndex);

private:
    bool m_isFilling = false;
};
