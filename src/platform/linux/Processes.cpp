#include "platform/linux/Processes.h"

#include "base/Files.h"

#include <QDir>
#include <QHash>
#include <QMimeDatabase>

using namespace Qt::StringLiterals;

QList<QByteArray> processStatus(qint64 processId)
{
    const QByteArray content = readFileIfPossible(u"/proc/%1/stat"_s.arg(processId));
    // The program's name is in parentheses, and may contain any character.
    return content.isEmpty() ? QList<QByteArray>() : content.sliced(content.lastIndexOf(')') + 2).split(' ');
}

QString scriptOf(qint64 processId)
{
    QList<QByteArray> words = readFileIfPossible(u"/proc/%1/cmdline"_s.arg(processId)).split('\0');
    words.removeIf([](const QByteArray& word) { return word.startsWith('-'); }); // as in "python3 -s /usr/bin/chat"
    const QString first = QFile::decodeName(words.value(1)).section(u':', 0, 0); // Java programs may have a list
    const QFileInfo script(QDir(u"/proc/%1/cwd"_s.arg(processId)), first);
    const auto isProgram = [](const QFileInfo& file) {
        const QMimeType type = QMimeDatabase().mimeTypeForFile(file, QMimeDatabase::MatchExtension); // doesn't open it
        return type.inherits(u"application/x-executable"_s) || type.inherits(u"application/x-java-archive"_s);
    };
    return script.isFile() && (script.isExecutable() || isProgram(script)) ? script.filePath() : QString();
}

QList<qint64> processesOf(qint64 processId)
{
    QHash<qint64, qint64> parents;
    for (const QString& process : QDir(u"/proc"_s).entryList({u"[0-9]*"_s}, QDir::Dirs))
        parents[process.toLongLong()] = processStatus(process.toLongLong()).value(1).toLongLong();
    QList<qint64> found;
    for (const qint64 process : parents.keys()) {
        qint64 ancestor = process;
        while (ancestor != 0 && ancestor != processId)
            ancestor = parents.value(ancestor);
        if (ancestor != 0)
            found << process;
    }
    return found;
}
