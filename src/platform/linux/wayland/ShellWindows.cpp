/*
 * Keeps a list of the desktop's windows and passes on the input that the shell reports over the
 * bus. On GNOME, Quorin's extension sends the reports, on Plasma a KWin script and effects. The
 * constructor exports this object and finds the shell, which then calls slots such as `tell` and
 * `point`; calls from others are ignored. `tell` replaces the whole list, but a window keeps its
 * number from one report to the next. `activate` goes the other way: it asks the shell, then waits
 * until a report shows the window in front.
 */
#include "platform/linux/wayland/ShellWindows.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "base/Log.h"
#include "platform/linux/BusCall.h"
#include "platform/linux/Session.h"
#include "platform/linux/wayland/KWinScript.h"
#include "platform/linux/wayland/ShellExtension.h"
#include "platform/linux/x11/X11Screen.h"

#include <algorithm>
#include <QCoreApplication>
#include <QDBusServiceWatcher>
#include <QJsonArray>
#include <QJsonDocument>
#include <QMetaEnum>

using namespace Qt::StringLiterals;

namespace {
const QString gnome = u"org.gnome.Shell"_s;
const QString path = u"/org/quorin/Windows"_s;
const QString interface = u"org.quorin.Windows"_s;

/// The name must stay the same, because KWin keeps the script if Quorin crashes. Then the next Quorin replaces it.
QString scriptName()
{
    // The directory is part of the name, so a Quorin that uses another directory doesn't replace
    // this script.
    return u"Quorin in "_s + AppPaths::supportDirectory();
}

/// Defines a constant for the script. `value` doesn't need escaping, because it's a bus name from the bus or a window
/// ID from KWin.
QByteArray scriptWith(const QString& constant, const QString& value, const QString& script)
{
    // The constant comes before the script's own text, for example `const quorin = ":1.42";`.
    return u"const %1 = \"%2\";\n"_s.arg(constant, value).toUtf8() + readFile(u":/platform/kwin/%1.js"_s.arg(script));
}

/// If a screen is scaled, the shell's units are different from X11 pixels.
QRect toQtCoordinates(const QRect& place, int shellWidth)
{
    // The right edge of the rightmost screen in pixels. `right()` is the last pixel inside, hence
    // the 1.
    int width = 0;
    for (const QScreen* screen : QGuiApplication::screens())
        width = std::max(width, pixelsOf(*screen).right() + 1);
    // If the screens are 3840 pixels wide and the shell reports 1920, the scale is 2, and a window
    // at 100 is at pixel 200. Without a known width, the units are taken as pixels.
    const qreal scale = shellWidth > 0 ? qreal(width) / shellWidth : 1;
    return fromPixels({place.topLeft() * scale, place.size() * scale});
}

} // namespace

ShellWindows& ShellWindows::shared()
{
    static auto* const instance = new ShellWindows;
    return *instance;
}

ShellWindows::ShellWindows()
{
    m_switchTimer.setInterval(50ms); // no user selects text that quickly in a new window
    m_reportsClicks = session() == Session::gnome;
    // Other desktops have no shell that reports here, so the list stays empty.
    if (session() != Session::gnome && session() != Session::plasma)
        return;
    const QString shell = session() == Session::gnome ? gnome : KWinScript::service;
    QDBusConnection bus = QDBusConnection::sessionBus();
    // Export the object before the shell is told about Quorin, so that the first report already
    // finds it.
    bus.registerObject(path, this, QDBusConnection::ExportNonScriptableSlots);
    // Watch before asking for the current owner below, so that a restart in between isn't missed.
    auto* watcher = new QDBusServiceWatcher(shell, bus, QDBusServiceWatcher::WatchForOwnerChange, this);
    connect(watcher, &QDBusServiceWatcher::serviceOwnerChanged, this,
            [this](const QString&, const QString&, const QString& owner) { setShell(owner); });
    if (session() == Session::plasma)
        connect(qApp, &QCoreApplication::aboutToQuit, this, [] { KWinScript::unload(scriptName()); });
    else
        start(ShellExtension::update(), "updating GNOME's extension");
    // The watcher only notices changes, so a shell that's already running has to be looked up.
    setShell(askBus(u"GetNameOwner"_s, {shell}).toString());
    // GNOME's extension and KWin's effects report to the owner of this name, even if they start later.
    askBus(u"RequestName"_s, {u"com.quorin.Quorin"_s, 0U});
}

void ShellWindows::setShell(const QString& busName)
{
    // This is the unique name of the shell's connection, which `isCallerShell` compares with the
    // sender. It changes when the shell restarts, and what the old shell reported about its state
    // no longer counts. The next `tell` makes the windows available again.
    m_shell = busName;
    m_isAvailable = false;
    m_isShellAsking = false;
    if (!busName.isEmpty() && session() == Session::plasma)
        start(loadScript(), "asking KWin to report its windows");
}

Task<> ShellWindows::loadScript()
{
    co_await KWinScript::load(scriptName(),
                              scriptWith(u"quorin"_s, QDBusConnection::sessionBus().baseService(), u"windows"_s));
    // Until the effects are loaded, `noteActiveWindow` has to infer clicks from the pointer.
    m_reportsClicks = co_await KWinScript::loadEffects();
    if (!m_reportsClicks)
        logLine(u"KWin has no effects here, so it doesn't report clicks"_s);
}

bool ShellWindows::isCallerShell() const
{
    // Any program on the session bus can call the slots. There's only a message to look at during
    // such a call, so check that first.
    return calledFromDBus() && message().service() == m_shell;
}

void ShellWindows::tell(const QString& windows)
{
    if (!isCallerShell())
        return;
    // Collects the numbers of the windows in this report. When it replaces `m_numbers`, closed
    // windows drop out.
    QHash<QString, quint32> numbers;
    m_windows.clear();
    // When the extension ends, it sends an empty string. Until the next login, an older version may be running, which
    // uses a different format.
    const QJsonObject report = QJsonDocument::fromJson(windows.toUtf8()).object();
    const bool wasAvailable = std::exchange(m_isAvailable, !report.isEmpty());
    m_isShellAsking = report["isShellAsking"_L1].toBool();
    m_showsNotification = report["showsNotification"_L1].toBool();
    m_totalWidth = report["width"_L1].toInt();
    for (const QJsonValue& window : report["windows"_L1].toArray()) {
        const QString name = window["id"_L1].toString();
        const quint32 knownNumber = m_numbers.value(name);
        // `value` returns 0 for an unknown window, which then gets the next number. The counter
        // only goes up, so a closed window's number isn't given to another one.
        numbers[name] = knownNumber ? knownNumber : ++m_lastNumber;
        const QJsonArray place = window["place"_L1].toArray();
        const QRect shellGeometry(place[0].toInt(), place[1].toInt(), place[2].toInt(), place[3].toInt());
        m_windows.append({.id = numbers[name],
                          .isX11 = window["isX11"_L1].toBool(),
                          .x11Window = quint32(window["x11"_L1].toInteger()),
                          .className = window["className"_L1].toString(),
                          .title = window["title"_L1].toString(),
                          .processId = window["process"_L1].toInteger(),
                          .geometry = toQtCoordinates(shellGeometry, m_totalWidth),
                          .isActive = window["isFront"_L1].toBool(),
                          .isLauncher = window["isLauncher"_L1].toBool(),
                          .blockedWindow = m_numbers.value(window["blocks"_L1].toString()),
                          .isAlwaysOnTop = window["isAbove"_L1].toBool(),
                          .isVisible = window["isShown"_L1].toBool()});
    }
    if (m_isAvailable) // otherwise, keep the numbers, because the windows come back when the screen is unlocked
        m_numbers = numbers;
    if (m_isAvailable != wasAvailable)
        Q_EMIT availabilityChanged();
    Q_EMIT changed();
    // Do this last, so that receivers have heard of the new list before they hear of a click in
    // it.
    noteActiveWindow();
}

void ShellWindows::noteActiveWindow()
{
    const Window now = front().value_or(Window());
    // While the active window changes, there may be none for a moment.
    if (now.id == 0 || now.id == std::exchange(m_lastActiveWindow, now.id))
        return;
    m_switchTimer.start();
    // Any switch uses up the request, so a later switch to the same window isn't mistaken for
    // Quorin's.
    const bool isRequested = now.id == std::exchange(m_requestedWindow, 0);
    // If the shell doesn't report clicks, a window that becomes active under the pointer counts as
    // clicked, provided that the pointer was used recently: 1.5 seconds ago is enough, 3 seconds
    // ago isn't.
    const bool isUnderPointer =
        now.geometry.contains(m_pointerPosition) && std::chrono::steady_clock::now() - m_lastPointerUse < 2s;
    if (!isRequested && isUnderPointer && !now.isX11 && !m_reportsClicks)
        Q_EMIT clicked(now.id, m_lastPointerUse, now.processId);
}

void ShellWindows::point(const QString& place)
{
    if (!isCallerShell())
        return;
    const QJsonArray pointer = QJsonDocument::fromJson(place.toUtf8()).array();
    // The array contains x, y and the delay in milliseconds. The position is converted as an area
    // of one unit, with the width from the latest `tell`.
    m_pointerPosition = toQtCoordinates({pointer[0].toInt(), pointer[1].toInt(), 1, 1}, m_totalWidth).topLeft();
    // KWin reports the pointer with a delay.
    m_lastPointerUse = std::chrono::steady_clock::now() - std::chrono::milliseconds(pointer[2].toInt());
    Q_EMIT pointerUsed(m_lastPointerUse);
    // Moving the pointer over a window in the background doesn't count as using it.
    if (const std::optional<Window> window = windowAtPointer(); window && window->isActive)
        m_pointerUseByWindow[window->id] = m_lastPointerUse;
}

void ShellWindows::click(const QString& window, int processId, qlonglong moment)
{
    // Clicks in Quorin's own windows aren't reported. The moment is in microseconds and has to
    // come from the same clock as `TimePoint`.
    if (isCallerShell() && processId != QCoreApplication::applicationPid())
        Q_EMIT clicked(numberOf(window), TimePoint(std::chrono::microseconds(moment)), processId);
}

void ShellWindows::release(bool isDragged)
{
    if (!isCallerShell())
        return;
    Q_EMIT pointerUsed(std::chrono::steady_clock::now());
    if (isDragged)
        Q_EMIT dragged();
}

void ShellWindows::type(const QString& window, const QString& purpose, qlonglong moment)
{
    const int known = QMetaEnum::fromType<Purpose>().keyToValue(purpose.toUtf8()); // or -1
    // A purpose that the enumeration doesn't have becomes the one with the value 0.
    if (isCallerShell())
        Q_EMIT typed(numberOf(window), Purpose(std::max(known, 0)), TimePoint(std::chrono::microseconds(moment)));
}

void ShellWindows::hold(uint modifiers)
{
    if (isCallerShell())
        Q_EMIT modifiersChanged(modifiers);
}

void ShellWindows::press(const QString& window, const QString& processId)
{
    if (!isCallerShell())
        return;
    // A window that isn't in the list gives an empty `Window`, so the click is still reported,
    // with the process that the shell names.
    const Window clickedWindow = find(m_numbers.value(window)).value_or(Window());
    const TimePoint now = std::chrono::steady_clock::now();
    Q_EMIT pointerUsed(now);
    // The X server reports clicks in X11 windows.
    if (!clickedWindow.isX11 && processId.toLongLong() != QCoreApplication::applicationPid())
        Q_EMIT clicked(clickedWindow.id, now, processId.toLongLong());
}

void ShellWindows::close(const QString& duration)
{
    // The shell says how long ago it was: "1500" means one and a half seconds before now.
    if (isCallerShell())
        Q_EMIT closed(std::chrono::steady_clock::now() - std::chrono::milliseconds(duration.toLongLong()));
}

quint32 ShellWindows::numberOf(const QString& window) const
{
    // X11 windows are known by their X11 ID elsewhere, so return that instead of the number from
    // `tell`.
    const Window found = find(m_numbers.value(window)).value_or(Window());
    return found.isX11 ? found.x11Window : found.id;
}

std::optional<ShellWindows::Window> ShellWindows::windowAtPointer() const
{
    // The first match wins, so this relies on the shell listing the topmost window first.
    const auto window = std::ranges::find_if(m_windows, [this](const Window& window) {
        return window.isVisible && window.geometry.contains(m_pointerPosition);
    });
    return window == m_windows.end() ? std::nullopt : std::optional(*window);
}

std::optional<QPoint> ShellWindows::pointer() const
{
    // Over an X11 window, or without reports from the shell, the result is empty, which tells the
    // caller to rely on X11 for the position.
    const bool isKnownToX11 = !m_isAvailable || windowAtPointer().value_or(Window()).isX11;
    return isKnownToX11 ? std::nullopt : std::optional(m_pointerPosition);
}

std::optional<ShellWindows::Window> ShellWindows::find(quint32 id) const
{
    const auto window = std::ranges::find(m_windows, id, &Window::id);
    return window == m_windows.end() ? std::nullopt : std::optional(*window);
}

std::optional<ShellWindows::Window> ShellWindows::front() const
{
    const auto window = std::ranges::find(m_windows, true, &Window::isActive);
    return window == m_windows.end() ? std::nullopt : std::optional(*window);
}

Task<bool> ShellWindows::isInTextField()
{
    try {
        const QVariant isActive =
            co_await propertyOnBus(QDBusConnection::sessionBus(), KWinScript::service, u"/VirtualKeyboard"_s,
                                   u"org.kde.kwin.VirtualKeyboard"_s, u"active"_s);
        co_return isActive.toBool();
    } catch (const Error&) {
        // Without an answer from KWin, assume that there's no text field.
        co_return false;
    }
}

Task<bool> ShellWindows::activate(quint32 id)
{
    const auto isInFront = [&] { return front().value_or(Window()).id == id; };
    if (isInFront())
        co_return true;
    if (!find(id))
        co_return false;
    // Set this before asking, because the report of the switch may arrive while the call is still
    // being awaited. Otherwise, it could be taken for a click.
    m_requestedWindow = id;
    try {
        co_await ask(id);
    } catch (const Error& error) {
        logLine(u"[Quorin] The desktop can't activate a window: "_s + error.message());
    }
    // If the window is on another desktop, the shell first has to switch to it.
    for (int attempt = 0; attempt < 100 && !isInFront() && find(id); ++attempt)
        co_await sleepFor(5ms);
    // The loop waits 100 times 5 ms, so about half a second, and stops early if the window closes.
    // An error from the shell doesn't decide the result, only what the reports show.
    co_return isInFront();
}

Task<> ShellWindows::ask(quint32 id)
{
    // The shell doesn't know Quorin's numbers, so translate back to its own ID. GNOME's extension
    // gets it as an argument, and KWin in a script that runs once.
    const QString name = m_numbers.key(id);
    if (session() == Session::gnome)
        co_await callOnBus(QDBusConnection::sessionBus(),
                           QDBusMessage::createMethodCall(gnome, path, interface, u"activate"_s), {name});
    else
        co_await KWinScript::runOnce(scriptWith(u"wanted"_s, name, u"activate"_s));
}
