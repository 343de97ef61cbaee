#pragma once

#include "base/Task.h"

#include <optional>
#include <QDBusContext>
#include <QObject>
#include <QRect>

/// What the desktop's shell reports to Quorin, through a KWin script or a GNOME extension. The shell reports every
/// change without being asked, so there's no need to wait for an answer.
class ShellWindows : public QObject, protected QDBusContext
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.quorin.Windows")

public:
    static ShellWindows& shared();

    ShellWindows();

    /// X11 windows have smaller numbers. The windows of other programs get larger ones.
    static constexpr quint32 firstNonX11Number = 0x20000000;

    struct Window
    {
        quint32 id = 0;
        bool isX11 = false;    ///< the X server has more information about it
        quint32 x11Window = 0; ///< its ID on the X server. 0 on Plasma, because KWin doesn't report it
        QString className;
        QString title;
        qint64 processId = 0;
        QRect geometry;
        bool isActive = false;     ///< has the keyboard focus
        bool isLauncher = false;   ///< closes when another window becomes active, and is only reported by KWin
        quint32 blockedWindow = 0; ///< gets no keys while this dialog is open. Only KWin reports it
        bool isAlwaysOnTop = false;
        bool isVisible = false; ///< on the current desktop, and not minimized
    };

    using TimePoint = std::chrono::steady_clock::time_point;

    /// What a key does to the text. The extension doesn't report anything else about the key.
    enum class Purpose {
        write,       ///< Enter, Backspace, and everything else that isn't below
        writeLetter, ///< or a digit
        writeComma,
        writeWord, ///< another mark that ends a word, such as a period
        writeQuote,
        writeSpace,
        paste,
        undo,
        stay,        ///< copies, saves, or formats, so the text and what's selected stay the same
        move,        ///< may move the cursor
        moveToStart, ///< or back, as with Left and Up
        moveToEnd,
        select, ///< may move the cursor and select text
    };
    Q_ENUM(Purpose) // the extension uses the same names

    /// Whether the shell reports anything.
    bool isAvailable() const { return m_isAvailable; }
    /// Whether the shell itself receives the keys, for example when it asks for a password. The active window doesn't
    /// matter then.
    bool isShellAsking() const { return m_isShellAsking; }
    /// Whether GNOME shows a notification in front of the windows. On Plasma, it's a window like any other.
    bool showsNotification() const { return m_showsNotification; }
    /// Whether the shell reports every click. KWin needs a graphics card for that.
    bool reportsClicks() const { return m_reportsClicks; }
    /// Topmost first.
    const QList<Window>& all() const { return m_windows; }
    std::optional<Window> find(quint32 id) const;
    std::optional<Window> front() const;
    /// Returns true once the window has the keyboard focus.
    Task<bool> activate(quint32 id);
    /// When the pointer last moved over this window while it had the keyboard or, for an X11 window, over any window.
    TimePoint lastPointerUse(quint32 id) const
    {
        return id < firstNonX11Number ? m_lastPointerUse
                                      : m_pointerUseByWindow.value(id); // X11 windows have other numbers here
    }
    /// Whether another window has just become active. If Quorin was busy, what it now learns on other connections may
    /// be from before that.
    bool hasJustSwitched() const { return m_switchTimer.isActive(); }
    /// Whether a text field has the keyboard focus. Only KWin knows that.
    static Task<bool> isInTextField();
    /// The pointer's position, unless it's over an X11 window. The X server knows it then.
    std::optional<QPoint> pointer() const;

Q_SIGNALS:
    void availabilityChanged();
    void changed();
    /// The number 0 stands for anything outside all ordinary windows, such as a panel. Clicks in Quorin's own windows
    /// aren't included. Without effects, KWin only reports windows that become active, and a pointer that has just
    /// moved is the only sign of a click.
    void clicked(quint32 window, TimePoint moment, qint64 processId);
    /// After the last click, the pointer has moved before the button was released.
    void dragged();
    /// KWin has closed a window, a menu, or the lock screen, which was opened at this moment.
    void closed(TimePoint opened);
    // Only KWin reports these, except that GNOME's extension also reports when the pointer moves:
    /// The pointer has moved, or a button was pressed or released.
    void pointerUsed(TimePoint moment);
    // Only GNOME's extension reports these:
    /// A key that a window receives. Modifiers and GNOME's shortcuts aren't included.
    void typed(quint32 window, Purpose purpose, TimePoint moment);
    /// The bits for Shift, Ctrl, Alt, and Super.
    void modifiersChanged(uint held);

public Q_SLOTS:
    // The shell calls these on the session bus.
    /// All windows, as a JSON object.
    void tell(const QString& windows);
    /// The pointer's position, and how many milliseconds ago it moved there, as a JSON list.
    void point(const QString& place);
    // These times are from the monotonic clock, in microseconds.
    void click(const QString& window, int processId, qlonglong moment);
    void type(const QString& window, const QString& purpose, qlonglong moment);
    void release(bool isDragged);
    void hold(uint modifiers);
    // KWin calls these without a time, because its scripts can't read that clock.
    void press(const QString& window, const QString& processId);
    /// For how many milliseconds the window was open.
    void close(const QString& duration);

private:
    void setShell(const QString& busName);
    /// Check this in every slot, because any program can call them.
    bool isCallerShell() const;
    Task<> loadScript();
    Task<> ask(quint32 id);
    void noteActiveWindow();
    std::optional<Window> windowAtPointer() const;
    /// The window's number in the workspace, or 0 if there's none with this name.
    quint32 numberOf(const QString& window) const;

    QString m_shell; ///< the shell's unique name on the bus
    bool m_isAvailable = false;
    bool m_isShellAsking = false;
    bool m_showsNotification = false;
    QList<Window> m_windows;
    QHash<QString, quint32> m_numbers; ///< by the shell's own ID for a window
    quint32 m_lastNumber = firstNonX11Number;
    int m_totalWidth = 0; ///< of all screens, in the shell's units
    bool m_reportsClicks = false;
    QPoint m_pointerPosition;
    TimePoint m_lastPointerUse;
    QHash<quint32, TimePoint> m_pointerUseByWindow; ///< by window
    quint32 m_lastActiveWindow = 0;
    SingleShotTimer m_switchTimer; ///< only ends after everything that had already arrived
    quint32 m_requestedWindow = 0; ///< the window that Quorin wants to activate
};
