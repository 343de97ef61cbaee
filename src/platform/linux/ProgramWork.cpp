#include "platform/linux/ProgramWork.h"

#include <QDir>
#include <QHash>
#include <QMimeDatabase>

using namespace Qt::StringLiterals;

QList<QByteArray> processStatus(qint64 processId)
{
    QFile status(u"/proc/%1/stat"_s.arg(processId));
    const QByteArray content = status.open(QFile::ReadOnly) ? status.readAll() : QByteArray();
    // The program's name is in parentheses, and may contain any character.
    return content.isEmpty() ? QList<QByteArray>() : content.sliced(content.lastIndexOf(')') + 2).split(' ');
}

QString scriptOf(qint64 processId)
{
    QFile arguments(u"/proc/%1/cmdline"_s.arg(processId));
    QList<QByteArray> words = arguments.open(QFile::ReadOnly) ? arguments.readAll().split('\0') : QList<QByteArray>();
    words.removeIf([](const QByteArray& word) { return word.startsWith('-'); }); // as in "python3 -s /usr/bin/chat"
    const QString first = QFile::decodeName(words.value(1)).section(u':', 0, 0); // Java programs may have a list
    const QFileInfo script(QDir(u"/proc/%1/cwd"_s.arg(processId)), first);
    const auto isProgram = [](const QFileInfo& file) {
        const QMimeType type = QMimeDatabase().mimeTypeForFile(file, QMimeDatabase::MatchExtension); // doesn't open it
        return type.inherits(u"application/x-executable"_s) || type.inherits(u"application/x-java-archive"_s);
    };
    return script.isFile() && (script.isExecutable() || isProgram(script)) ? script.filePath() : QString();
}

QHash<qint64, char> processesOf(qint64 processId)
{
    QHash<qint64, std::pair<qint64, char>> all; // parents and states
    for (const QString& process : QDir(u"/proc"_s).entryList({u"[0-9]*"_s}, QDir::Dirs)) {
        const QList<QByteArray> status = processStatus(process.toLongLong());
        if (!status.isEmpty())
            all[process.toLongLong()] = {status.value(1).toLongLong(), status.first().front()};
    }
    QHash<qint64, char> found;
    for (const auto& [process, status] : all.asKeyValueRange()) {
        qint64 ancestor = process;
        while (ancestor != 0 && ancestor != processId)
            ancestor = all.value(ancestor).first;
        if (ancestor != 0)
            found[process] = status.second;
    }
    return found;
}
