#include "platform/linux/wayland/KWinScript.h"

#include "base/Files.h"
#include "platform/linux/BusCall.h"

#include <algorithm>
#include <QCoreApplication>
#include <QDirIterator>
#include <QMap>
#include <QStandardPaths>
#include <QTemporaryFile>

using namespace Qt::StringLiterals;

namespace {
QDBusMessage callTo(const QString& path, const QString& interface, const QString& method)
{
    return QDBusMessage::createMethodCall(KWinScript::service, path, interface, method);
}

QDBusMessage scripting(const QString& method)
{
    return callTo(u"/Scripting"_s, u"org.kde.kwin.Scripting"_s, method);
}

QDBusMessage effects(const QString& method)
{
    return callTo(u"/Effects"_s, u"org.kde.kwin.Effects"_s, method);
}

/// Installs the effects for this user, unless the package has installed the same ones.
void writeEffects()
{
    constexpr auto data = QStandardPaths::GenericDataLocation;
    const QDir source(u":/platform"_s);
    QMap<QString, QByteArray> contents;
    for (QDirIterator files(source.filePath(u"kwin/effects"_s), QDir::Files, QDirIterator::Subdirectories);
         files.hasNext();) {
        const QString file = files.next();
        contents.insert(source.relativeFilePath(file), readFile(file));
    }
    // KWin uses the first folder that has an effect, so never leave half of one there.
    const bool isInstalled = std::ranges::all_of(contents.keys(), [&](const QString& file) {
        const QString installed = QStandardPaths::locate(data, file);
        return !installed.isEmpty() && readFile(installed) == contents[file];
    });
    if (isInstalled)
        return;
    for (const auto& [file, content] : contents.asKeyValueRange())
        writeFile(QStandardPaths::writableLocation(data) + u'/' + file, content);
}

void unloadEffect(const QString& name)
{
    QDBusMessage call = effects(u"unloadEffect"_s);
    call.setArguments({name});
    QDBusConnection::sessionBus().send(call);
}
} // namespace

Task<> KWinScript::load(QString name, QByteArray script)
{
    const QDBusConnection bus = QDBusConnection::sessionBus();
    QTemporaryFile file;
    if (!file.open() || file.write(script) != script.size() || !file.flush())
        throw Error(file.errorString());
    co_await callOnBus(bus, scripting(u"unloadScript"_s), {name});
    const QDBusMessage list = callTo(u"/Scripting"_s, u"org.freedesktop.DBus.Introspectable"_s, u"Introspect"_s);
    const QString others = (co_await callOnBus(bus, list, {})).toString();
    const int number = (co_await callOnBus(bus, scripting(u"loadScript"_s), {file.fileName(), name})).toInt();
    // KWin uses the number of loaded scripts as the next script's ID. If a script has been unloaded, that ID may
    // already belong to another one. In that case, the new script can only be started together with all others.
    if (others.contains(u"\"Script%1\""_s.arg(number))) {
        co_await callOnBus(bus, scripting(u"start"_s), {});
        co_await sleepFor(1s); // until KWin has read the file
        co_return;
    }
    // KWin answers when it has read the file and started the script.
    const auto run = [&](const QString& path) {
        return callOnBus(bus, callTo(path.arg(number), u"org.kde.kwin.Script"_s, u"run"_s), {});
    };
    bool isPlasma5 = false;
    try {
        co_await run(u"/Scripting/Script%1"_s);
    } catch (const Error&) {
        isPlasma5 = true;
    }
    if (isPlasma5)
        co_await run(u"/%1"_s);
}

Task<> KWinScript::runOnce(QByteArray script)
{
    static int number = 0;
    const QString name = u"%1 %2"_s.arg(QDBusConnection::sessionBus().baseService()).arg(++number);
    co_await load(name, script);
    unload(name);
}

void KWinScript::unload(const QString& name)
{
    QDBusMessage call = scripting(u"unloadScript"_s);
    call.setArguments({name});
    QDBusConnection::sessionBus().send(call);
}

Task<bool> KWinScript::loadEffects()
{
    co_await onWorker(writeEffects);
    for (const QString& name : {u"quorin-clicks"_s, u"quorin-buttons"_s}) {
        unloadEffect(name); // a Quorin that crashed may have left the effect running
        QObject::connect(qApp, &QCoreApplication::aboutToQuit, qApp, [name] { unloadEffect(name); });
        // KWin only looks for new effects every 30 seconds.
        const QDBusMessage load = effects(u"loadEffect"_s);
        for (int attempt = 0; !(co_await callOnBus(QDBusConnection::sessionBus(), load, {name})).toBool(); ++attempt) {
            if (attempt == 4)
                co_return false;
            co_await sleepFor(10s);
        }
    }
    co_return true;
}
