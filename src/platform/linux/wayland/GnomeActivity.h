#pragma once

#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/UserActivity.h"

/// GNOME's extension tells of each key and each click.
class GnomeActivity : public QObject, public UserActivity
{
    Q_OBJECT

public:
    explicit GnomeActivity(ShellWindows& windows);

    TimePoint lastTyped() override { return m_typed; }
    TimePoint lastKey() override { return m_key; }
    TimePoint lastClicked(quint32 window) override { return m_clicked.value(window); }
    TimePoint lastWorkedIn(const Application& application) override;
    CaretMoves movesIn(quint32 window) override { return m_moves.value(window); }
    std::optional<uint> modifiers() const override { return m_modifiers; }
    void noteChord(bool) override {} // the extension knows GNOME's shortcuts
    void noteOwnKeys(bool areComing) override;

private:
    void noteKey(quint32 window, ShellWindows::Purpose purpose, TimePoint moment);

    uint m_modifiers = 0;
    TimePoint m_typed;
    TimePoint m_key;
    int m_ownKeys = 0; ///< that Quorin has pressed, and of which the extension has yet to tell
    TimePoint m_ownEnd;
    // By window:
    QHash<quint32, TimePoint> m_typedIn;
    QHash<quint32, TimePoint> m_clicked;
    QHash<quint32, CaretMoves> m_moves;
};
