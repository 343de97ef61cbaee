#pragma once

#include "support/MessageBus.h"

#include <QDBusConnection>
#include <QDBusVirtualObject>
#include <QProcessEnvironment>
#include <QRect>

/// One element of a window, as a screen reader is told of it.
struct Control
{
    QString name;    ///< its text or accessible name; for a combo box, the label before it
    QString content; ///< of a text field or text view
    QString role;    ///< "push button", "label", "combo box", …
    bool isEnabled = false;
    QRect place;    ///< on the screen, like the next two
    QRect window;   ///< null in the list of a combo box
    QRect viewport; ///< the part of the window in which it can be seen: less than all in a scroll area
};

/// Reads another process's windows through the accessibility protocol AT-SPI. It brings a session bus on which it plays
/// the desktop's `org.a11y.Bus`, and answers there while the test's event loop runs.
class ScreenReader : private QDBusVirtualObject
{
public:
    ScreenReader();
    ~ScreenReader() override;

    /// What a Qt program needs in its environment to be read.
    QProcessEnvironment environment() const;

    /// True once the program's event loop runs.
    bool isConnected();
    /// Everything in the windows that are shown now, also what is scrolled out of view.
    QList<Control> controls();

private:
    QString introspect(const QString&) const override { return {}; }
    bool handleMessage(const QDBusMessage& message, const QDBusConnection& connection) override;

    void collect(const QStringList& paths, const std::optional<Control>& parent, QList<Control>& controls) const;

    MessageBus m_bus;
    QDBusConnection m_connection;
    QString m_program; ///< its name on the bus
};
