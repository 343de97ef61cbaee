#include "platform/linux/LinuxDesktop.h"

#include "base/Error.h"
#include "base/process/Process.h"
#include "platform/linux/BusCall.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>
#include <QFileInfo>
#include <QGuiApplication>
#include <QMimeDatabase>
#include <QPalette>
#include <QProcess>
#include <QSettings>
#include <QSysInfo>

using namespace Qt::StringLiterals;

namespace {

const QString service = u"org.freedesktop.portal.Desktop"_s;
const QString path = u"/org/freedesktop/portal/desktop"_s;
const QString interface = u"org.freedesktop.portal.Settings"_s;
const QString appearance = u"org.freedesktop.appearance"_s;
const QString colorScheme = u"color-scheme"_s;
constexpr QByteArrayView themeName = "Net/ThemeName";

bool isDark(const QPalette& palette)
{
    return palette.color(QPalette::Window).lightness() < palette.color(QPalette::WindowText).lightness();
}

/// Dark themes have "dark" in their names: "Adwaita-dark", "Arc-Dark".
bool isDark(const QString& theme)
{
    return theme.contains("dark"_L1, Qt::CaseInsensitive);
}

bool open(const QUrl& url)
{
    return QProcess::startDetached(u"xdg-open"_s, {QString::fromLatin1(url.toEncoded())});
}

} // namespace

std::unique_ptr<Desktop> Desktop::forThisDesktop()
{
    return std::make_unique<LinuxDesktop>();
}

LinuxDesktop::LinuxDesktop()
    : m_settings(X11Connection::shared()), m_theme(m_settings.value(themeName).toString()),
      m_isThemeDark(::isDark(QGuiApplication::palette()) || ::isDark(m_theme)), m_isDark(m_isThemeDark)
{
    connect(&m_settings, &X11Settings::changed, this, [this] {
        const QString before = std::exchange(m_theme, m_settings.value(themeName).toString());
        if (m_theme == before)
            return;
        m_isThemeDark = ::isDark(m_theme);
        update();
    });
    qRegisterMetaType<QDBusVariant>(); // otherwise, `connect` doesn't find a slot with this type
    QDBusConnection bus = QDBusConnection::sessionBus();
    bus.connect(service, path, interface, u"SettingChanged"_s, this,
                SLOT(settingChanged(QString, QString, QDBusVariant)));

    QDBusMessage read = QDBusMessage::createMethodCall(service, path, interface, u"Read"_s);
    read.setArguments({appearance, colorScheme});
    auto* answer = new QDBusPendingCallWatcher(bus.asyncCall(read), this);
    connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
        answer->deleteLater();
        const QDBusPendingReply<QDBusVariant> reply = *answer;
        if (reply.isValid())
            setColorScheme(reply.value().variant());
    });
}

QStringList LinuxDesktop::preferredLanguages() const
{
    QString locale;
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        if (locale.isEmpty())
            locale = qEnvironmentVariable(variable);
    }
    // In this locale, programs aren't translated, whatever LANGUAGE says.
    if (locale.isEmpty() || locale == "C"_L1 || locale == "POSIX"_L1)
        return {};

    QStringList languages;
    const QStringList names = qEnvironmentVariable("LANGUAGE").split(u':') + QStringList{locale};
    for (const QString& name : names) {
        const QString language = name.section(u'.', 0, 0).section(u'@', 0, 0).replace(u'_', u'-');
        if (!language.isEmpty() && language != "C"_L1 && !languages.contains(language))
            languages << language;
    }
    return languages;
}

bool LinuxDesktop::showsAnimations() const
{
    return m_settings.value("Gtk/EnableAnimations") != 0;
}

QString LinuxDesktop::computerName() const
{
    const QString prettyName =
        QSettings(u"/etc/machine-info"_s, QSettings::IniFormat).value("PRETTY_HOSTNAME").toString();
    return prettyName.isEmpty() ? QSysInfo::machineHostName() : prettyName;
}

bool LinuxDesktop::openAddress(const QUrl& address)
{
    static const QStringList allowed{u"http"_s, u"https"_s, u"mailto"_s};
    return address.isValid() && allowed.contains(address.scheme()) && open(address);
}

bool LinuxDesktop::openFile(const QString& path)
{
    return QFileInfo::exists(path) && open(QUrl::fromLocalFile(QFileInfo(path).absoluteFilePath()));
}

Task<bool> LinuxDesktop::hasProgramFor(QUrl target)
{
    const QString type = target.isLocalFile() ? QMimeDatabase().mimeTypeForFile(target.toLocalFile()).name()
                                              : u"x-scheme-handler/"_s + target.scheme();
    try {
        co_return !(co_await runProcess({u"xdg-mime"_s, {u"query"_s, u"default"_s, type}})).output.trimmed().isEmpty();
    } catch (const Error&) {
        co_return false; // xdg-open is missing, too
    }
}

Task<bool> LinuxDesktop::showInFolder(QString file)
{
    const QString manager = u"org.freedesktop.FileManager1"_s;
    const QStringList addresses{QString::fromLatin1(QUrl::fromLocalFile(file).toEncoded())};
    try {
        co_await callOnBus(
            QDBusConnection::sessionBus(),
            QDBusMessage::createMethodCall(manager, u"/org/freedesktop/FileManager1"_s, manager, u"ShowItems"_s),
            {addresses, QString()});
        co_return true;
    } catch (const Error&) {
        co_return openFile(QFileInfo(file).absolutePath()); // not all file managers support D-Bus
    }
}

void LinuxDesktop::settingChanged(const QString& group, const QString& key, const QDBusVariant& value)
{
    if (group == appearance && key == colorScheme)
        setColorScheme(value.variant());
}

void LinuxDesktop::setColorScheme(const QVariant& value)
{
    // `Read` returns the value wrapped twice.
    m_scheme = (value.canConvert<QDBusVariant>() ? value.value<QDBusVariant>().variant() : value).toUInt();
    update();
}

void LinuxDesktop::update()
{
    const bool wasDark = std::exchange(m_isDark, m_scheme == 1 || (m_scheme != 2 && m_isThemeDark));
    if (m_isDark != wasDark)
        Q_EMIT isDarkChanged();
}
