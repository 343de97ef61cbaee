#include "platform/linux/wayland/DesktopShortcuts.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/process/Process.h"
#include "platform/KeyName.h"
#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/wayland/PortalShortcut.h"
#include "platform/Notifier.h"

#include <algorithm>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QGuiApplication>
#include <QRegularExpression>
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
using Chord = KeyWatcher::Chord;

const QString portal = u"GlobalShortcuts"_s;
const QString permission = u"shortcuts"_s;

/// The keys to propose, which are free in GNOME and its common variants. Modifiers alone aren't enough.
constexpr struct
{
    Chord chord;
    QStringView id;
    QStringView keys; ///< in the portal's format
    QStringView name;
} shortcuts[] = {
    {Chord::dictate, u"dictate", u"CTRL+LOGO+space", u"Ctrl + Super + Space"},
    {Chord::typeCommand, u"type-command", u"CTRL+LOGO+t", u"Ctrl + Super + T"},
    {Chord::rewrite, u"rewrite", u"CTRL+LOGO+r", u"Ctrl + Super + R"},
    {Chord::showHistory, u"show-history", u"SHIFT+LOGO+v", u"Shift + Super + V"},
};

std::optional<Chord> chordOf(const QString& id)
{
    const auto* const shortcut = std::ranges::find(shortcuts, id, [](const auto& each) { return each.id; });
    return shortcut == std::end(shortcuts) ? std::nullopt : std::optional(shortcut->chord);
}

/// Reads one of GNOME's settings. Empty on other desktops.
Task<QByteArray> gnomeSetting(QString group, QString name)
{
    try {
        co_return (co_await runProcess({u"gsettings"_s, {u"get"_s, group, name}}, {.limit = 10s})).output.trimmed();
    } catch (const Error&) {
        co_return QByteArray();
    }
}

/// Turns "Press <Control><Super>space" into "Ctrl + Super + Space".
QString keysIn(const QString& description)
{
    static const QRegularExpression accelerator(uR"(((?:<\w+>)*)(\w+)$)"_s);
    static const QRegularExpression modifier(u"<(\\w+)>"_s);
    const QRegularExpressionMatch found = accelerator.match(description);
    if (!found.hasMatch())
        return description;
    QStringList keys;
    for (const QRegularExpressionMatch& held : modifier.globalMatch(found.captured(1)))
        keys << (held.captured(1) == "Control"_L1 ? u"Ctrl"_s : held.captured(1));
    QString key = found.captured(2).replace(u'_', u' ');
    key[0] = key[0].toUpper();
    return (keys << key).join(u" + ");
}
} // namespace

DesktopShortcuts& DesktopShortcuts::shared()
{
    static auto* const instance = new DesktopShortcuts;
    return *instance;
}

DesktopShortcuts::DesktopShortcuts() : m_areBound(!Portal::shared().remembered(permission).isEmpty())
{
    for (const auto& shortcut : shortcuts)
        m_names.insert(shortcut.chord, shortcut.name.toString());
    qRegisterMetaType<QDBusObjectPath>(); // or `listen` wouldn't find slots with this parameter
    qDBusRegisterMetaType<PortalShortcut>();
    qDBusRegisterMetaType<QList<PortalShortcut>>();
    Portal& desktop = Portal::shared();
    desktop.listen(portal, u"Activated"_s, this, SLOT(activate(QDBusObjectPath, QString, qulonglong)));
    desktop.listen(portal, u"Deactivated"_s, this, SLOT(deactivate(QDBusObjectPath, QString)));
    desktop.listen(portal, u"ShortcutsChanged"_s, this, SLOT(updateNames(QDBusMessage)));
    m_checkTimer.setTimerType(Qt::PreciseTimer);
    connect(&m_checkTimer, &QTimer::timeout, this, &DesktopShortcuts::checkRelease);
    connect(&desktop, &Portal::ended, this, [this] {
        release();
        if (!m_session.path().isEmpty())
            Portal::shared().closeOrphan(std::exchange(m_session, {}));
        restoreAfter(1s); // if the user is logging out, Quorin has ended by then
    });
    restoreAfter(0ms);
}

void DesktopShortcuts::restoreAfter(std::chrono::milliseconds delay)
{
    std::exchange(m_restoring, {}).request_stop();
    start(restore(delay, m_restoring.get_token()), "bringing back the desktop's shortcuts");
}

Task<> DesktopShortcuts::restore(std::chrono::milliseconds delay, std::stop_token replaced)
{
    if (!co_await sleepFor(delay, replaced))
        co_return;
    // GNOME only sends a shortcut to the oldest session that has it, so never open two at once.
    const OneAtATime::Turn turn = co_await m_restorations.turn();
    // If users have removed the shortcuts, GNOME would ask for them again while they log in.
    const QByteArray programs =
        co_await gnomeSetting(u"org.gnome.settings-daemon.global-shortcuts"_s, u"applications"_s);
    const bool areKnown =
        programs.isEmpty() ? m_areBound : programs.contains(QGuiApplication::desktopFileName().toUtf8());
    if (!areKnown)
        co_return setNames({});
    // The portal may have just started, so try several times.
    for (int attempt = 0; attempt < 4 && !replaced.stop_requested() && !co_await bind(); ++attempt)
        co_await sleepFor(3s, replaced);
}

Task<bool> DesktopShortcuts::bind()
{
    Portal& desktop = Portal::shared();
    m_isBinding = true;
    const auto end = qScopeGuard([this] { m_isBinding = false; });
    try {
        if (!m_session.path().isEmpty())
            desktop.close(m_session);
        m_session = co_await desktop.openSession(portal);
        QList<PortalShortcut> requested;
        for (const auto& shortcut : shortcuts)
            requested.append(
                {shortcut.id.toString(),
                 {{u"description"_s, purposeOf(shortcut.chord)}, {u"preferred_trigger"_s, shortcut.keys.toString()}}});
        // GNOME 48 reports a failure even if it was successful, so only check which shortcuts it has bound.
        const Portal::Answer answer =
            co_await desktop.ask(portal, u"BindShortcuts"_s,
                                 {QVariant::fromValue(m_session), QVariant::fromValue(requested), QString()}, {});
        setNames(answer.results.value(u"shortcuts"_s));
    } catch (const Error& error) {
        logLine(u"The desktop has no shortcuts for programs: "_s + error.message());
        co_return false;
    }
    co_return m_areBound;
}

void DesktopShortcuts::setNames(const QVariant& shortcuts)
{
    QHash<Chord, QString> names;
    for (const PortalShortcut& shortcut : qdbus_cast<QList<PortalShortcut>>(shortcuts)) {
        const QString keys = shortcut.properties.value(u"trigger_description"_s).toString();
        if (const std::optional<Chord> chord = chordOf(shortcut.id); chord && !keys.isEmpty())
            names.insert(*chord, keysIn(keys));
    }
    const bool areBound = !names.isEmpty();
    Portal::shared().remember(permission, areBound ? u"bound"_s : QString());
    if (!areBound)
        names = m_names; // these will be proposed next time
    if (areBound == m_areBound && names == m_names)
        return;
    m_areBound = areBound;
    m_names = names;
    Q_EMIT changed();
}

void DesktopShortcuts::updateNames(const QDBusMessage& change)
{
    const QVariantList arguments = change.arguments();
    if (m_isBinding || arguments.value(0).value<QDBusObjectPath>() != m_session)
        return;
    setNames(arguments.value(1));
    // After the user has changed shortcuts, GNOME 48 doesn't report any of them anymore, not even in a new session.
    start(Notifier::shared().show(qtTrId("shortcut.changed.title"), qtTrId("shortcut.changed.message")),
          "explaining when changed shortcuts take effect");
}

void DesktopShortcuts::activate(const QDBusObjectPath& session, const QString& id, qulonglong milliseconds)
{
    const std::optional<Chord> chord = chordOf(id);
    if (session != m_session || !chord)
        return;
    const std::chrono::milliseconds sinceLastReport(milliseconds - std::exchange(m_lastTimestamp, milliseconds));
    m_lastReport = Clock::now();
    m_mayBeReleased = false;
    if (m_heldChord == chord) { // reported again and again while the keys repeat
        constexpr auto slowestRepeat = 130ms;
        m_repeatInterval = m_repeatInterval == 0ms
                               ? slowestRepeat
                               : std::clamp<std::chrono::milliseconds>(sinceLastReport, 10ms, slowestRepeat);
        m_checkTimer.start(m_repeatInterval * 5 / 4 + 5ms);
        return;
    }
    release();
    m_heldChord = chord;
    m_heldModifiers = UserActivity::shared().modifiers().value_or(0);
    m_repeatInterval = 0ms;
    m_repeatDelay.reset();
    m_checkTimer.start(50ms);
    Q_EMIT pressed(*chord);
}

void DesktopShortcuts::deactivate(const QDBusObjectPath& session, const QString& id)
{
    if (session == m_session && m_heldChord == chordOf(id))
        release();
}

void DesktopShortcuts::release()
{
    m_checkTimer.stop();
    if (const std::optional<Chord> chord = std::exchange(m_heldChord, std::nullopt))
        Q_EMIT released(*chord);
}

void DesktopShortcuts::checkRelease()
{
    if (m_mayBeReleased)
        return release();
    // GNOME doesn't report the release if a modifier is released first, so check the modifiers.
    UserActivity& user = UserActivity::shared();
    if (const std::optional<uint> modifiers = user.modifiers()) {
        if ((*modifiers & m_heldModifiers) != m_heldModifiers)
            return release();
        return m_checkTimer.start(30ms);
    }
    // If the modifiers aren't known either, there are two signs of a release: the keys have stopped repeating, or, if
    // they haven't started yet, the user has done something else.
    const Clock::time_point now = Clock::now();
    const std::optional<Clock::time_point> moved = user.lastActivity();
    const auto silence = now - m_lastReport;
    if (m_repeatInterval > 0ms) // on a busy computer, the reports may be late, but GNOME also counts them as activity
        m_mayBeReleased = silence > 500ms || (moved && now - *moved > m_repeatInterval * 2);
    else if (moved && *moved > m_lastReport) // during a dictation, the user may just have moved the pointer
        m_mayBeReleased = m_heldChord != Chord::dictate;
    if (m_repeatInterval == 0ms && silence > 600ms && !m_repeatDelay) {
        m_repeatDelay = forever;
        start(readRepeatDelay(), "reading how keys repeat");
    }
    if (m_repeatDelay.value_or(forever) != forever && silence > *m_repeatDelay + 250ms)
        m_mayBeReleased = true;
    m_checkTimer.start(
        m_mayBeReleased || m_repeatInterval > 0ms ? 15ms : 50ms); // the desktop's next report may still be on its way
}

Task<> DesktopShortcuts::readRepeatDelay()
{
    const QString settings = u"org.gnome.desktop.peripherals.keyboard"_s;
    const QByteArray delay = co_await gnomeSetting(settings, u"delay"_s); // "uint32 500"
    if (!delay.isEmpty() && co_await gnomeSetting(settings, u"repeat"_s) == "true")
        m_repeatDelay = std::chrono::milliseconds(delay.split(' ').last().toInt());
}
