#pragma once

#include "support/MessageBus.h"

#include <QDBusConnection>
#include <QDBusVirtualObject>
#include <QProcessEnvironment>
#include <QRect>

/// An element of a window, as a screen reader sees it.
struct Control
{
    QString name;    ///< its text or accessible name, or the label before a combo box
    QString content; ///< of a text field or text view
    QString role;    ///< "push button", "label", "combo box", …
    bool isEnabled = false;
    QRect place;    ///< on the screen, like the next two
    QRect window;   ///< null in the list of a combo box
    QRect viewport; ///< the visible part of the window, which is smaller in a scroll area
};

/// Reads the windows of another process through the accessibility protocol AT-SPI. It creates a session bus and acts as
/// the desktop's `org.a11y.Bus` there, but only responds while the test's event loop is running.
class ScreenReader : private QDBusVirtualObject
{
public:
    ScreenReader();
    ~ScreenReader() override;

    /// The environment that a Qt program needs so that its windows can be read.
    QProcessEnvironment environment() const;

    /// Returns true once the program's event loop is running.
    bool isConnected();
    /// Everything in the visible windows, including controls that are scrolled out of view.
    QList<Control> controls();

private:
    QString introspect(const QString&) const override { return {}; }
    bool handleMessage(const QDBusMessage& message, const QDBusConnection& connection) override;

    struct Node;
    static void collect(const std::vector<Node>& nodes, const std::optional<Control>& parent, QList<Control>& controls);

    MessageBus m_bus;
    QDBusConnection m_connection;
    QString m_program; ///< its name on the bus
};
