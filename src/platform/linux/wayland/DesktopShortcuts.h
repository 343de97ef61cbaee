#pragma once

#include "platform/KeyWatcher.h"
#include "platform/linux/wayland/Portal.h"

#include <QTimer>

/// Shortcuts of the desktop that stand for Quorin's chords where no program sees the keyboard. The user can change them
/// in the desktop's settings.
class DesktopShortcuts : public QObject
{
    Q_OBJECT

public:
    using Chord = KeyWatcher::Chord;

    static DesktopShortcuts& shared();

    /// Brings back those that the user has agreed to, without a question.
    DesktopShortcuts();

    bool areBound() const { return m_areBound; }
    /// Has the desktop ask its user. False when they refuse.
    Task<bool> bind();
    /// What the user presses for it, once they are bound: "Ctrl + Super + Space". Empty when they have taken it away.
    QString name(Chord chord) const { return m_names.value(chord); }

Q_SIGNALS:
    void pressed(Chord chord);
    /// The first of its keys has been let go of.
    void released(Chord chord);
    /// Other keys are bound, or none.
    void changed();

private Q_SLOTS:
    void activate(const QDBusObjectPath& session, const QString& id, qulonglong milliseconds);
    void deactivate(const QDBusObjectPath& session, const QString& id);
    void rename(const QDBusMessage& change);

private:
    Task<> restore();
    void setNames(const QVariant& shortcuts);
    void release();
    /// Whether it has been, when the desktop doesn't say so.
    void look();
    Task<> learnDelay();

    using Clock = std::chrono::steady_clock;

    bool m_areBound;
    bool m_isBinding = false; ///< and the desktop tells of a change
    QDBusObjectPath m_session;
    QHash<Chord, QString> m_names;
    std::optional<Chord> m_held;
    uint m_modifiers = 0;                             ///< that are held with it
    Clock::time_point m_told;                         ///< when the desktop last said that it is held
    qulonglong m_stamp = 0;                           ///< the desktop's own time of that
    std::chrono::milliseconds m_repeat{0};            ///< how often it says so by now; 0 until it does
    std::optional<std::chrono::milliseconds> m_delay; ///< from the press to the first repetition, once that is late
    bool m_isDoubted = false;                         ///< it seems to have been let go of
    QTimer m_look;
};
