#include "e2e/ScreenReader.h"

#include <algorithm>
#include <QDBusArgument>
#include <QDBusConnectionInterface>
#include <QDBusMessage>
#include <QDBusPendingCall>
#include <QGuiApplication>
#include <QTransform>

using namespace Qt::StringLiterals;

namespace {
const QString root = u"/org/a11y/atspi/accessible/root"_s;
const QString accessible = u"org.a11y.atspi.Accessible"_s;

constexpr quint32 screenCoordinates = 0;
// Bits of AtspiStateType
constexpr quint32 enabled = 1 << 8;
constexpr quint32 showing = 1 << 25;

/// Qt reports places before scaling, and the X server needs them after it.
QRect onScreen(const QRect& place)
{
    return QTransform::fromScale(qGuiApp->devicePixelRatio(), qGuiApp->devicePixelRatio()).mapRect(place);
}

/// All questions about one element, sent at the same time: on a busy computer, the round trips take the longest.
class Element
{
public:
    Element(const QDBusConnection& bus, const QString& program, const QString& path)
    {
        const auto ask = [&](const QString& interface, const QString& method, const QVariantList& arguments = {}) {
            QDBusMessage message = QDBusMessage::createMethodCall(program, path, interface, method);
            message.setArguments(arguments);
            m_calls.append(bus.asyncCall(message));
        };
        ask(accessible, u"GetState"_s);
        ask(u"org.freedesktop.DBus.Properties"_s, u"Get"_s, {accessible, u"Name"_s});
        ask(u"org.a11y.atspi.Text"_s, u"GetText"_s, {0, -1});
        ask(accessible, u"GetRoleName"_s);
        ask(u"org.a11y.atspi.Component"_s, u"GetExtents"_s, {screenCoordinates});
        ask(accessible, u"GetChildren"_s);
    }

    bool exists() const { return answer(role).isValid(); }

    /// Returns nothing if the element is hidden or no longer exists.
    std::optional<Control> control() const
    {
        const quint32 bits = qdbus_cast<QList<quint32>>(answer(state)).value(0);
        if (!(bits & showing))
            return std::nullopt;
        return Control{.name = answer(name).value<QDBusVariant>().variant().toString(),
                       .content = answer(content).toString(),
                       .role = answer(role).toString(),
                       .isEnabled = bool(bits & enabled),
                       .place = onScreen(qdbus_cast<QRect>(answer(extents)))};
    }

    QStringList children() const
    {
        QStringList paths;
        for (const auto& [program, path] : qdbus_cast<QList<QPair<QString, QDBusObjectPath>>>(answer(childList)))
            paths.append(path.path());
        return paths;
    }

private:
    enum Question { state, name, content, role, extents, childList };

    /// Invalid if there was an error.
    QVariant answer(Question question) const
    {
        QDBusPendingCall call = m_calls[question];
        call.waitForFinished();
        return call.isError() ? QVariant() : call.reply().arguments().value(0);
    }

    QList<QDBusPendingCall> m_calls; ///< in the order of `Question`
};
} // namespace

struct ScreenReader::Node
{
    Element element;
    std::vector<Node> children;
};

ScreenReader::ScreenReader() : m_connection(QDBusConnection::connectToBus(m_bus.address(), m_bus.address()))
{
    m_connection.registerVirtualObject(u"/org/a11y/bus"_s, this);
    m_connection.registerService(u"org.a11y.Bus"_s);
}

ScreenReader::~ScreenReader()
{
    QDBusConnection::disconnectFromBus(m_connection.name());
}

QProcessEnvironment ScreenReader::environment() const
{
    // AT_SPI_BUS_ADDRESS would be simpler, but with it, Qt 6.4 connects and never registers its objects.
    QProcessEnvironment environment;
    environment.insert(u"DBUS_SESSION_BUS_ADDRESS"_s, m_bus.address());
    environment.insert(u"QT_LINUX_ACCESSIBILITY_ALWAYS_ON"_s, u"1"_s);
    // Otherwise, Qt would warn that the desktop's registry is missing.
    environment.insert(u"QT_LOGGING_RULES"_s, u"qt.accessibility.*=false"_s);
    return environment;
}

bool ScreenReader::handleMessage(const QDBusMessage& message, const QDBusConnection& connection)
{
    return message.member() == u"GetAddress" && connection.send(message.createReply(m_bus.address()));
}

bool ScreenReader::isConnected()
{
    const auto answers = [this](const QString& name) {
        return name.startsWith(u':') && name != m_connection.baseService() &&
               Element(m_connection, name, root).exists();
    };
    const QStringList names = m_connection.interface()->registeredServiceNames();
    if (!names.contains(m_program)) {
        const auto found = std::ranges::find_if(names, answers);
        m_program = found == names.end() ? QString() : *found;
    }
    return !m_program.isEmpty();
}

QList<Control> ScreenReader::controls()
{
    QList<Control> controls;
    if (!isConnected())
        return controls;
    // Ask all elements of a level at the same time. On a busy computer, asking one parent after the other takes so long
    // that a window may change in the meantime.
    Node top{Element(m_connection, m_program, root), {}};
    std::vector<Node*> level{&top};
    while (!level.empty()) {
        std::vector<Node*> next;
        for (Node* parent : level) {
            if (parent != &top && !parent->element.control())
                continue;
            for (const QString& path : parent->element.children())
                parent->children.push_back({Element(m_connection, m_program, path), {}});
            for (Node& child : parent->children)
                next.push_back(&child);
        }
        level = std::move(next);
    }
    collect(top.children, std::nullopt, controls);
    return controls;
}

void ScreenReader::collect(const std::vector<Node>& nodes, const std::optional<Control>& parent,
                           QList<Control>& controls)
{
    QString label;
    for (const Node& node : nodes) {
        std::optional<Control> control = node.element.control();
        if (!control)
            continue;
        // Qt uses the current choice as the name of a combo box.
        if (control->role == u"label")
            label = control->name;
        else if (control->role == u"combo box" && !label.isEmpty())
            control->name = label;

        if (!parent || control->role == u"dialog" || control->role == u"popup menu") {
            control->window = control->viewport = control->place;
        } else if (parent->role == u"combo box") {
            control->viewport = control->place;
        } else {
            control->window = parent->window;
            control->viewport =
                parent->viewport.intersects(parent->place) ? parent->viewport & parent->place : parent->viewport;
        }
        controls.append(*control);
        collect(node.children, control, controls);
    }
}
