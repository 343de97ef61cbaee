/*
 * Reads the built-in list of speech files, finds the folders that have them and checks their
 * hashes. `find` just tests whether the files exist, which is quick enough for each lookup, while
 * `verify` reads them before they're loaded. Both keep the order of the folders, and the first one
 * left is used.
 */
#include "platform/linux/speech/SpeechFiles.h"

#include "base/FileHash.h"
#include "base/Files.h"
#include "base/Log.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {
QList<SpeechFiles> readSections()
{
    QList<SpeechFiles> all;
    for (const QString& line : QString::fromUtf8(readFile(u":/platform/speech/files.txt"_s)).split(u'\n')) {
        const QStringList words = line.split(u' ');
        // `[abc]` starts the section `abc`. The lines after it describe the last section, so a
        // header has to come before them.
        if (line.startsWith(u'['))
            all += SpeechFiles{.name = line.mid(1).chopped(1)};
        else if (words[0] == u"type")
            all.last().type = words[1];
        else if (words[0] == u"languages")
            all.last().languages = words.mid(1);
        else if (words[0] == u"file")
            all.last().hashes[words[1]] = words[2].toLatin1();
    }
    return all;
}
} // namespace

QList<SpeechFiles> SpeechFiles::find(const QStringList& folders)
{
    QList<SpeechFiles> all = readSections();
    for (SpeechFiles& files : all) {
        for (const QString& parent : folders) {
            const QDir folder(parent + u'/' + files.name);
            const auto exists = [&](const QString& file) { return folder.exists(file); };
            if (std::ranges::all_of(files.hashes.keys(), exists))
                files.folders += folder.path();
        }
    }
    return all;
}

bool SpeechFiles::verify()
{
    const auto differs = [this](const QString& file) {
        const QString path = folders.first() + u'/' + file;
        if (fileHash(path, QFileInfo(path).size()) == hashes[file])
            return false;
        logLine(u"The speech file %1 is damaged or outdated"_s.arg(path));
        return true;
    };
    // If the first folder has a bad file, it's dropped and the next one is checked. With two
    // folders and damage in the first, the second is used; if both are damaged, none is left.
    while (isPresent() && std::ranges::any_of(hashes.keys(), differs))
        folders.removeFirst();
    return isPresent();
}

bool SpeechFiles::knows(const QString& language) const
{
    // The region is ignored: `pt_BR` is looked up as `pt`.
    return languages.contains(QLocale::languageToCode(QLocale(language).language()));
}

QByteArray SpeechFiles::path(const char* file) const
{
    return QFile::encodeName(folders.first()) + '/' + file;
}
