#include "platform/linux/wayland/KWinScript.h"

#include "base/Error.h"
#include "platform/linux/BusCall.h"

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
} // namespace

Task<> KWinScript::load(QString name, QByteArray script)
{
    const QDBusConnection bus = QDBusConnection::sessionBus();
    QTemporaryFile file;
    if (!file.open() || file.write(script) != script.size() || !file.flush())
        throw Error(file.errorString());
    co_await callOnBus(bus, scripting(u"unloadScript"_s), {name});
    const int number = (co_await callOnBus(bus, scripting(u"loadScript"_s), {file.fileName(), name})).toInt();
    // Answered when the file has been read and the script has begun.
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
