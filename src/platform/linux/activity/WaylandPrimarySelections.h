#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <algorithm>
#include <chrono>
#include <QHash>

class X11Keyboard;

/// The windows where the user has selected text. Programs report each selection as a new primary selection, and only
/// the newest one can be read. But many programs still show an older one.
class WaylandPrimarySelections : public QObject
{
public:
    using TimePoint = std::chrono::steady_clock::time_point;

    explicit WaylandPrimarySelections(X11Keyboard& keyboard);

    /// There's a new primary selection in this window, or 0 if Quorin itself offers it to a terminal.
    void noteSelection(quint32 window);
    /// Quorin has made this window report its selection again.
    void renew(quint32 window) { m_newestWindow = window; }
    /// Nothing is selected in this window anymore.
    void forget(quint32 window);

    /// The window with the newest primary selection.
    quint32 newest() const { return m_newestWindow; }
    /// When the newest primary selection was made.
    TimePoint lastSelected() const { return lastSelectedIn(m_newestWindow); }
    /// When the newest primary selection was finished. What the user did until then has made it.
    TimePoint lastFinished() const { return m_primarySelections.value(m_newestWindow).end(); }
    /// When this window last had a new primary selection.
    TimePoint lastSelectedIn(quint32 window) const { return m_primarySelections.value(window).made; }
    /// Whether the user may have deselected the newest primary selection. `touched` is when they last typed or clicked
    /// in its window.
    bool mayBeGone(TimePoint touched) const;
    /// Whether this application probably still shows a selection, although there's a newer primary selection in another
    /// window.
    bool showsOldSelection(const Application& application) const;
    /// When the user last typed or clicked in this application, as far as the desktop reports it.
    static TimePoint lastTouchedIn(const Application& application);
    /// Whether the desktop reports that the user types in this application. Otherwise, `showsOldSelection` can't take
    /// their typing into account.
    static bool isTypingReported(const Application& application);

private:
    struct Selection
    {
        TimePoint made;
        TimePoint settled; ///< by then, the user has released the keys and buttons that made the selection

        TimePoint end() const { return std::max(made, settled); }
    };
    QHash<quint32, Selection> m_primarySelections; ///< by window
    quint32 m_newestWindow = 0;
    SingleShotTimer m_releaseTimer;
    TimePoint m_lastDeletion; ///< when the user last deleted or cut something
};
