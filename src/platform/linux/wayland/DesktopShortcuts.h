#pragma once

#include "base/OneAtATime.h"
#include "platform/KeyWatcher.h"
#include "platform/linux/wayland/Portal.h"

/// The desktop's shortcuts, which replace Quorin's chords where programs can't see the keyboard. Users can change them
/// in the desktop's settings.
class DesktopShortcuts : public QObject
{
    Q_OBJECT

public:
    using Chord = KeyWatcher::Chord;

    static DesktopShortcuts& shared();

    /// Restores shortcuts that the user has already agreed to, without asking again.
    DesktopShortcuts();

    bool areBound() const { return m_areBound; }
    /// Lets the desktop ask the user for the shortcuts. Returns false if they refuse.
    Task<bool> bind();
    /// What the user presses, such as "Ctrl + Super + Space". Empty if they have removed the shortcut.
    QString name(Chord chord) const { return m_names.value(chord); }

Q_SIGNALS:
    void pressed(Chord chord);
    /// The first of the shortcut's keys has been released.
    void released(Chord chord);
    /// Shortcuts were bound, changed, or removed.
    void changed();

private Q_SLOTS:
    void activate(const QDBusObjectPath& session, const QString& id, qulonglong milliseconds);
    void deactivate(const QDBusObjectPath& session, const QString& id);
    void updateNames(const QDBusMessage& change);

private:
    /// Restores the shortcuts after this delay. Cancels an earlier attempt that hasn't ended yet.
    void restoreAfter(std::chrono::milliseconds delay);
    Task<> restore(std::chrono::milliseconds delay, std::stop_token replaced);
    void setNames(const QVariant& shortcuts);
    void release();
    /// Checks whether the shortcut has been released, because the desktop doesn't always report this.
    void checkRelease();
    Task<> readRepeatDelay();

    using Clock = std::chrono::steady_clock;

    bool m_areBound;
    bool m_isBinding = false; ///< if so, ignore the changes that the desktop reports
    OneAtATime m_restorations;
    std::stop_source m_restoring; ///< stops the latest restoration
    QDBusObjectPath m_session;
    QHash<Chord, QString> m_names;
    std::optional<Chord> m_heldChord;
    uint m_heldModifiers = 0;       ///< the modifiers that are held with the shortcut
    Clock::time_point m_lastReport; ///< when the desktop last reported that the shortcut is held
    qulonglong m_lastTimestamp = 0; ///< the desktop's own timestamp for `m_lastReport`
    /// The current interval between the desktop's reports, or 0 before the first repetition.
    std::chrono::milliseconds m_repeatInterval{0};
    /// The time from the press to the first repetition. Only looked up if no repetition arrives for a while.
    std::optional<std::chrono::milliseconds> m_repeatDelay;
    bool m_mayBeReleased = false; ///< the shortcut seems to have been released
    SingleShotTimer m_checkTimer;
};
