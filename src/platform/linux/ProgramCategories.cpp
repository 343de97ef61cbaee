#include "platform/ProgramCategories.h"

#include "base/Files.h"

#include <algorithm>
#include <QDir>
#include <QHash>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
/// The part of a desktop entry that describes the program, and not the items of its menu.
QByteArray readEntry(const QString& path)
{
    constexpr QByteArrayView header = "[Desktop Entry]";
    const QByteArray content = path.isEmpty() ? QByteArray() : readFileIfPossible(path);
    const qsizetype start = content.indexOf(header);
    if (start < 0)
        return {};
    const qsizetype end = content.indexOf("\n[", start);
    return content.sliced(start, (end < 0 ? content.size() : end) - start);
}

QString valueOf(const QByteArray& entry, QByteArrayView key)
{
    const qsizetype start = entry.indexOf(key);
    if (start < 0)
        return {};
    const qsizetype value = start + key.size();
    const qsizetype end = entry.indexOf('\n', value);
    return QString::fromUtf8(entry.sliced(value, (end < 0 ? entry.size() : end) - value).trimmed());
}

/// The path of the program's desktop entry, or an empty one.
QString findEntry(const QString& windowClass)
{
    QStringList paths; // the user's own come first
    for (const QString& folder : QStandardPaths::standardLocations(QStandardPaths::ApplicationsLocation)) {
        for (const QString& file : QDir(folder).entryList({u"*.desktop"_s}, QDir::Files))
            paths << folder + u'/' + file;
    }
    const auto find = [&](const auto& classOf) {
        const auto path = std::ranges::find_if(
            paths, [&](const QString& path) { return classOf(path).compare(windowClass, Qt::CaseInsensitive) == 0; });
        return path == paths.end() ? QString() : *path;
    };
    const auto nameOf = [](const QString& path) { return QFileInfo(path).completeBaseName(); };
    if (const QString path = find(nameOf); !path.isEmpty())
        return path;
    // In X11, many programs only use the last part of the name: "Gajim" for "org.gajim.Gajim".
    if (const QString path = find([&](const QString& path) { return nameOf(path).section(u'.', -1); }); !path.isEmpty())
        return path;
    if (const QString path = find([](const QString& path) { return valueOf(readEntry(path), "\nStartupWMClass="); });
        !path.isEmpty())
        return path;
    // Java programs have the name of a class: "org-gjt-sp-jedit-jEdit".
    return windowClass.count(u'-') > 1 ? findEntry(windowClass.section(u'-', -1)) : QString();
}
} // namespace

QStringList categoriesOfProgram(const QString& windowClass)
{
    static QHash<QString, QStringList> known{{QString(), {}}}; // reading all entries takes some milliseconds
    if (!known.contains(windowClass))
        known[windowClass] =
            valueOf(readEntry(findEntry(windowClass)), "\nCategories=").split(u';', Qt::SkipEmptyParts);
    return known[windowClass];
}
