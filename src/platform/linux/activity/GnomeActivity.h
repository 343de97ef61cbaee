#pragma once

#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/activity/WordEnd.h"
#include "platform/linux/wayland/ShellWindows.h"

class X11Keyboard;

/// Uses GNOME's extension, which reports every key and every click.
class GnomeActivity : public QObject, public UserActivity
{
    Q_OBJECT

public:
    GnomeActivity(ShellWindows& windows, X11Keyboard& keyboard);

    TimePoint lastTyped() override { return m_lastTyped; }
    TimePoint lastKey() override { return m_lastKey; }
    TimePoint lastTypedIn(quint32 window) override { return m_lastTypedIn.value(window); }
    TimePoint lastClicked(quint32 window) override { return m_lastClicked.value(window); }
    TimePoint lastFieldSwitch(quint32 window) override { return m_lastFieldSwitches.value(window); }
    TimePoint lastPossibleSelection(quint32 window) override;
    bool isDeselected(quint32 window) override { return m_selections.value(window).isGone; }
    TimePoint lastMoveIn(const Application& window) override { return m_lastMoves.value(window.window); }
    TimePoint lastMoveAround(const Application& application) override;
    TimePoint lastInputIn(const Application& window) override;
    bool isAfterWord(const Application& application) override;
    std::optional<uint> modifiers() const override { return m_modifiers; }
    void noteChord(bool) override {} // the extension already leaves out GNOME's shortcuts
    void noteOwnKeys(bool arePending) override;

private:
    enum class Effect {
        selects,
        deselects,
        restores, ///< may bring back what was selected before
    };
    void noteSelection(quint32 window, Effect effect, TimePoint moment);
    void noteKey(quint32 window, ShellWindows::Purpose purpose, TimePoint moment);

    uint m_modifiers = 0;
    TimePoint m_lastTyped;
    TimePoint m_lastKey;
    int m_pendingOwnKeys = 0; ///< keys that Quorin has pressed, but that the extension hasn't reported yet
    TimePoint m_ignoredUntil;
    // By window:
    QHash<quint32, TimePoint> m_lastTypedIn;
    QHash<quint32, TimePoint> m_lastClicked;
    struct PossibleSelection
    {
        TimePoint made;
        bool isGone = false;
    };
    QHash<quint32, PossibleSelection> m_selections;
    QHash<quint32, TimePoint> m_lastMoves;
    QHash<quint32, TimePoint> m_lastMovesElsewhere; ///< in the program's other windows
    QHash<quint32, TimePoint> m_lastFieldSwitches;
    QHash<quint32, WordEnd> m_reportedTexts; ///< valid from a program's report until the next key or click
};
