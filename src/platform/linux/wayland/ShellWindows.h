#pragma once

#include "base/Task.h"

#include <optional>
#include <QDBusContext>
#include <QObject>
#include <QRect>

/// What the desktop's shell tells Quorin: a script of KWin's or an extension of GNOME's. It tells of each change, so
/// that nobody has to wait for an answer.
class ShellWindows : public QObject, protected QDBusContext
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.quorin.Windows")

public:
    static ShellWindows& shared();

    ShellWindows();

    /// X11 windows have smaller numbers, those of other programs larger ones.
    static constexpr quint32 noNumber = 0x20000000;

    struct Window
    {
        quint32 id = 0;
        bool isX11 = false; ///< the X server tells more of it
        quint32 x11 = 0;    ///< its number there, which KWin doesn't tell
        QString className;
        QString title;
        qint64 processId = 0;
        QRect place;
        bool isFront = false; ///< has the keyboard
        bool isAbove = false;
        bool isShown = false; ///< on the desktop that is in front, and not minimized
    };

    using TimePoint = std::chrono::steady_clock::time_point;

    /// What a key may do to a text. More isn't told of it.
    enum class Purpose {
        text,
        copy, ///< leaves it as it is
        move, ///< the caret
        tab,  ///< to another field
        turn, ///< to another page or file
    };

    /// What a click was for.
    enum class Target {
        inText,
        tool,       ///< beside the text
        behindText, ///< of a window that it has brought to the front
    };

    /// Whether the shell tells anything.
    bool isAvailable() const { return m_isAvailable; }
    /// Whether the shell itself gets the keys, as when it asks for a password, whichever window is in front.
    bool isShellAsking() const { return m_isShellAsking; }
    /// Whether KWin tells of each click, for which it needs a graphics card.
    bool areClicksTold() const { return m_areClicksTold; }
    /// The topmost first.
    const QList<Window>& all() const { return m_windows; }
    std::optional<Window> find(quint32 id) const;
    std::optional<Window> front() const;
    /// True once it has the keyboard.
    Task<bool> activate(quint32 id);
    /// When the pointer last moved over this window while it had the keyboard.
    TimePoint lastPointed(quint32 id) const
    {
        return id < noNumber ? m_lastPointed : m_pointed.value(id); // those of X11 are numbered otherwise here
    }
    /// Over any window.
    TimePoint lastPointed() const { return m_lastPointed; }
    /// Where it is, unless that is over a window of which the X server tells.
    std::optional<QPoint> pointer() const;

Q_SIGNALS:
    void availabilityChanged();
    void changed();
    /// 0 is the desktop itself. KWin without effects tells only of windows that come to the front, as it seems by a
    /// click.
    void clicked(quint32 window, TimePoint moment);
    // Only KWin tells of these:
    /// The pointer has moved, or a button was pressed or let go of.
    void pointed(TimePoint moment);
    /// The last click hasn't moved the caret: it opened a menu, or dragged something without marking any text.
    void caretLeft();
    // Only GNOME's extension tells of these:
    void used(quint32 window, Target target, TimePoint moment);
    /// A key that is for a window: no modifier, and none of GNOME's shortcuts.
    void typed(quint32 window, Purpose purpose, TimePoint moment);
    /// Shift, Ctrl, Alt, and Super, as bits.
    void modifiersChanged(uint held);

public Q_SLOTS:
    // For the shell, by way of the session's bus.
    void tell(const QString& windows);
    void point(const QString& place);
    // The moments are those of the monotonic clock, in microseconds.
    void click(const QString& window, qlonglong moment);
    void use(const QString& window, const QString& target, qlonglong moment);
    void type(const QString& window, const QString& purpose, qlonglong moment);
    void hold(uint modifiers);
    // For KWin, whose scripts know no such clock.
    void press(const QString& window);
    void release(bool hasLeftCaret);

private:
    void setShell(const QString& busName);
    /// Any program can call.
    bool isShellCalling() const;
    Task<> loadScript();
    Task<> ask(quint32 id);
    void noteFront();
    std::optional<Window> windowAtPointer() const;
    /// As the workspace numbers it; 0 when there is none of this name.
    quint32 numberOf(const QString& window) const;

    QString m_shell; ///< its unique name on the bus
    bool m_isAvailable = false;
    bool m_isShellAsking = false;
    QList<Window> m_windows;
    QHash<QString, quint32> m_numbers; ///< by the shell's own name for a window
    quint32 m_lastNumber = noNumber;
    int m_width = 0; ///< of all screens, as the shell counts
    bool m_areClicksTold = false;
    QPoint m_pointer;
    TimePoint m_lastPointed;
    QHash<quint32, TimePoint> m_pointed; ///< by window
    quint32 m_front = 0;                 ///< the last that was there
    quint32 m_wanted = 0;                ///< the one that Quorin wants there
};
