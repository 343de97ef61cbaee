#include "platform/linux/wayland/ShellExtension.h"

#include "base/Files.h"
#include "base/process/Process.h"

#include <QDir>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
const QString name = u"windows@quorin"_s;

QDir folder()
{
    return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/gnome-shell/extensions/"_L1 + name;
}

void writeFiles()
{
    const QDir source(u":/platform/gnome"_s);
    for (const QString& file : source.entryList()) {
        const QByteArray content = readFile(source.filePath(file));
        if (readFileIfPresent(folder().filePath(file)) != content)
            writeFile(folder().filePath(file), content);
    }
}

Task<QByteArray> settings(QStringList arguments)
{
    const ProcessResult result = co_await runProcess({u"gsettings"_s, arguments}, {.limit = 10s});
    if (!result.succeeded())
        throw Error(QString::fromUtf8(result.errors).trimmed());
    co_return result.output.trimmed();
}
} // namespace

bool ShellExtension::isInstalled()
{
    return folder().exists();
}

Task<> ShellExtension::install()
{
    writeFiles();
    const QStringList key{u"org.gnome.shell"_s, u"enabled-extensions"_s};
    // "['one@place', 'other@place']", or "@as []"
    QString enabled = QString::fromUtf8(co_await settings(QStringList{u"get"_s} + key));
    const QString entry = u"'%1'"_s.arg(name);
    if (enabled.contains(entry))
        co_return;
    enabled.insert(enabled.lastIndexOf(u']'), enabled.contains(u'\'') ? u", "_s + entry : entry);
    co_await settings(QStringList{u"set"_s} + key + QStringList{enabled});
}

Task<> ShellExtension::update()
{
    if (isInstalled())
        co_await onWorker(writeFiles);
}
