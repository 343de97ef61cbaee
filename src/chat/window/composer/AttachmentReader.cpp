#include "chat/window/composer/AttachmentReader.h"

#include "base/process/Process.h"
#include "base/TextFiles.h"

#include <QFile>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

constexpr qsizetype largestText = 50'000; // bytes in UTF-8
constexpr qsizetype longestCharacter = 4; // bytes, in any encoding

const QString cutMark = u"\n\n[... content truncated at 50KB limit ...]"_s;

/// The beginning that a question can take, and a mark where something is missing.
QString attachedPart(const QString& text)
{
    QByteArray bytes = text.toUtf8();
    if (bytes.size() <= largestText)
        return text;
    qsizetype end = largestText;
    while ((bytes[end] & 0xC0) == 0x80) // inside a character
        --end;
    return QString::fromUtf8(bytes.first(end)) + cutMark;
}

/// Opens a file, but no pipe or device, whose end might never come.
void open(QFile& file)
{
    const QFileInfo info(file);
    if (info.exists() && !info.isFile())
        throw AttachmentReader::Refused(qtTrId("chat.unsupported").arg(info.fileName()));
    if (!file.open(QIODevice::ReadOnly))
        throw AttachmentReader::Refused(qtTrId("chat.unreadable").arg(info.fileName(), file.errorString()));
}

QString readText(const QString& path)
{
    const QString name = QFileInfo(path).fileName();
    QFile file(path);
    open(file);
    // One byte more than can be needed tells whether the file goes on.
    const QByteArray bytes = file.read(largestText * longestCharacter + 1);
    if (file.error() != QFile::NoError)
        throw AttachmentReader::Refused(qtTrId("chat.unreadable").arg(name, file.errorString()));
    const std::optional<QString> text = TextFiles::decoded(bytes, file.atEnd());
    if (!text)
        throw AttachmentReader::Refused(qtTrId("chat.unsupported").arg(name));
    return *text;
}

/// The pages that hold text, with an empty line between them.
Task<QString> readPdf(QString path, std::stop_token stop)
{
    co_await onWorker([path] {
        QFile file(path);
        open(file);
    });
    const ProcessResult result =
        co_await runProcess({u"pdftotext"_s, {u"-q"_s, u"-enc"_s, u"UTF-8"_s, path, u"-"_s}}, {.limit = 30s}, stop);
    // What came before a broken page or the time limit is of use.
    if (!result.succeeded() && result.output.isEmpty())
        throw AttachmentReader::Refused(qtTrId("chat.brokenPdf").arg(QFileInfo(path).fileName()));
    QStringList pages;
    for (const QString& page : QString::fromUtf8(result.output).split(u'\f')) {
        if (const QString text = page.trimmed(); !text.isEmpty())
            pages.append(text);
    }
    co_return pages.join(u"\n\n"_s);
}

} // namespace

Task<ChatAttachment> AttachmentReader::read(QString path, std::stop_token stop)
{
    const QFileInfo file(path);
    const bool isPdf = file.suffix().toLower() == u"pdf";
    if (!isPdf && !TextFiles::hasTextExtension(path))
        throw Refused(qtTrId("chat.unsupported").arg(file.fileName()));
    QString text;
    if (isPdf)
        text = co_await readPdf(path, stop);
    else
        text = co_await onWorker([path] { return readText(path); });
    if (text.trimmed().isEmpty())
        throw Refused(qtTrId("chat.emptyFile").arg(file.fileName()));
    co_return {file.fileName(), co_await onWorker([text] { return attachedPart(text); })};
}
