#pragma once

#include <chrono>
#include <optional>
#include <QHash>
#include <QSet>

class X11Keyboard;

/// The windows where the user has pressed a key that may select text. Not all programs report what they select then.
class PossibleSelections
{
public:
    using TimePoint = std::chrono::steady_clock::time_point;

    explicit PossibleSelections(X11Keyboard& keyboard) : m_keyboard(keyboard) {}

    /// When text may last have been selected in this window. The earliest possible time if it can't be selected
    /// anymore, because the user has typed there since.
    TimePoint lastIn(quint32 window) const { return m_times.value(window); }

    /// Like `lastIn`, but without what often selects nothing, such as undoing a change.
    TimePoint lastLikelyIn(quint32 window) const { return m_unlikely.contains(window) ? TimePoint() : lastIn(window); }

    void noteKey(quint32 window, quint8 key);
    /// The user has clicked somewhere, so the keys no longer go into a search field.
    void noteClick() { m_searchWindow.reset(); }
    /// The user may have selected text in this window at this time.
    void note(quint32 window, TimePoint moment, bool isLikely)
    {
        m_times[window] = moment;
        if (isLikely)
            m_unlikely.remove(window);
        else
            m_unlikely.insert(window);
    }

    /// Whether each click may select the next match.
    bool isSearching() const { return m_isSearching; }

private:
    X11Keyboard& m_keyboard;
    QHash<quint32, TimePoint> m_times; ///< by window
    QSet<quint32> m_unlikely;          ///< the windows where that often selects nothing
    bool m_isSearching = false;
    /// Where the user may have opened a search field. What they type there doesn't replace the selected text.
    std::optional<quint32> m_searchWindow;
};
