#include "platform/linux/speech/SpeechFiles.h"

#include "base/Files.h"
#include "base/Log.h"

#include <openssl/evp.h>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {

QList<SpeechFiles> listed()
{
    QList<SpeechFiles> all;
    for (const QString& line : QString::fromUtf8(readFile(u":/platform/speech/files.txt"_s)).split(u'\n')) {
        const QStringList words = line.split(u' ');
        if (line.startsWith(u'['))
            all += SpeechFiles{.name = line.mid(1).chopped(1)};
        else if (words[0] == u"type")
            all.last().type = words[1];
        else if (words[0] == u"languages")
            all.last().languages = words.mid(1);
        else if (words[0] == u"file")
            all.last().sums[words[1]] = words[2].toLatin1();
    }
    return all;
}

/// By OpenSSL, which is several times as fast as QCryptographicHash: the first dictation waits for this.
QByteArray sha256(const QString& path)
{
    QFile file(path);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    if (!file.open(QIODevice::ReadOnly) || !EVP_DigestInit(context.get(), EVP_sha256()))
        return {};
    for (QByteArray block; !(block = file.read(1 << 16)).isEmpty();)
        EVP_DigestUpdate(context.get(), block.constData(), size_t(block.size()));
    QByteArray sum(32, '\0');
    EVP_DigestFinal(context.get(), reinterpret_cast<uchar*>(sum.data()), nullptr);
    return sum.toHex();
}

} // namespace

QList<SpeechFiles> SpeechFiles::find(const QStringList& places)
{
    QList<SpeechFiles> all = listed();
    for (SpeechFiles& files : all) {
        for (const QString& place : places) {
            const QDir folder(place + u'/' + files.name);
            const auto exists = [&](const QString& file) { return folder.exists(file); };
            if (!files.isThere() && std::ranges::all_of(files.sums.keys(), exists))
                files.folder = folder.path();
        }
    }
    return all;
}

bool SpeechFiles::isIntact() const
{
    for (const auto& [file, sum] : sums.asKeyValueRange()) {
        if (sha256(folder + u'/' + file) != sum) {
            logLine(u"[Quorin] The speech file %1/%2 is damaged"_s.arg(name, file));
            return false;
        }
    }
    return true;
}

bool SpeechFiles::knows(const QString& language) const
{
    return languages.contains(QLocale::languageToCode(QLocale(language).language()));
}

QByteArray SpeechFiles::path(const char* file) const
{
    return QFile::encodeName(folder) + '/' + file;
}
