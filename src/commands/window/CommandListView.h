#pragma once

#include "commands/CustomVoiceCommand.h"

#include <QListWidget>

/// The commands in their order, which the user changes by dragging a row. Nothing can be dropped in from elsewhere.
class CommandListView : public QListWidget
{
    Q_OBJECT

public:
    CommandListView();

    /// Selects the wanted command or, when that is gone, the one in its place. Doesn't count as the user's choice.
    void setCommands(const QList<CustomVoiceCommand>& commands, std::optional<QUuid> wanted);
    std::optional<QUuid> selectedId() const;

Q_SIGNALS:
    void commandChosen();
    /// `toIndex` is the gap, counted before the move.
    void commandMoved(int fromIndex, int toIndex);

private:
    bool m_isFilling = false;
};
