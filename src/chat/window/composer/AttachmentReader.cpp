#include "chat/window/composer/AttachmentReader.h"

#include "ai/ReasoningBlocks.h"
#include "base/process/Process.h"
#include "base/TextFiles.h"

#include <algorithm>
#include <QFile>
#include <QFileInfo>
#include <QMimeDatabase>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

constexpr qsizetype largestText = 50'000; // bytes of UTF-8
constexpr qsizetype maxCharacterSize = 4; // bytes, in any encoding

const QString truncationNote = u"\n\n[... content truncated at 50KB limit ...]"_s;

/// Returns as much of the text as fits into a question. If something is missing, adds a note.
ChatAttachment attachmentOf(const QString& name, const QString& text)
{
    const QByteArray bytes = text.toUtf8();
    if (bytes.size() <= largestText)
        return {name, text};
    qsizetype end = largestText;
    while ((bytes[end] & 0xC0) == 0x80) // in the middle of a character
        --end;
    return {name, QString::fromUtf8(bytes.first(end)) + truncationNote, true};
}

/// Only opens regular files, because reading from a pipe or a device may never end.
void open(QFile& file)
{
    const QFileInfo info(file);
    if (info.exists() && !info.isFile())
        throw AttachmentReader::Refused(qtTrId("chat.unsupported").arg(info.fileName()));
    if (!file.open(QIODevice::ReadOnly))
        throw AttachmentReader::Refused(qtTrId("chat.unreadable").arg(info.fileName(), file.errorString()));
}

/// Logs, makefiles, and the like are recognized by name, and other files by their first bytes.
bool isText(const QString& path)
{
    return TextFiles::hasTextExtension(path) || QMimeDatabase().mimeTypeForFile(path).inherits(u"text/plain"_s);
}

/// For office documents, adds that they can be saved in a format that is supported.
AttachmentReader::Refused unsupported(const QString& path)
{
    const QString refusal = qtTrId("chat.unsupported").arg(QFileInfo(path).fileName());
    const bool isOfficeDocument = QMimeDatabase().mimeTypeForFile(path).genericIconName().startsWith(u"x-office-");
    return AttachmentReader::Refused(isOfficeDocument ? qtTrId("chat.officeFile").arg(refusal) : refusal);
}

QString readText(const QString& path)
{
    const QString name = QFileInfo(path).fileName();
    QFile file(path);
    open(file);
    if (!isText(path))
        throw unsupported(path);
    // Read one byte more than necessary, to find out whether the file continues.
    const QByteArray bytes = file.read(largestText * maxCharacterSize + 1);
    if (file.error() != QFile::NoError)
        throw AttachmentReader::Refused(qtTrId("chat.unreadable").arg(name, file.errorString()));
    const std::optional<QString> text = TextFiles::decoded(bytes, file.atEnd());
    if (!text)
        throw unsupported(path);
    return *text;
}

/// Returns all pages up to the first damaged one, or until the time is up.
Task<QStringList> pagesOf(QString path, QStringList options, std::stop_token stop)
{
    const QStringList arguments = options + QStringList{u"-q"_s, u"-enc"_s, u"UTF-8"_s, path, u"-"_s};
    const ProcessResult result = co_await runProcess({u"pdftotext"_s, arguments}, {.limit = 30s}, stop);
    if (!result.succeeded() && result.output.isEmpty())
        co_return {};
    co_return QString::fromUtf8(result.output).split(u'\f');
}

/// Whether a page has articles in columns. With its layout, parts of two sentences are next to each other. If the lines
/// of the columns aren't level, they're below each other, and the second part starts far to the right.
bool hasColumns(const QString& laidOut)
{
    static const QRegularExpression twoSentences(uR"(^ {0,9}\S(?: ?\S){19,}(?: {2,}|\n {30,})\S(?: ?\S){19,})"_s,
                                                 QRegularExpression::MultilineOption);
    const QStringList lines = laidOut.split(u'\n', Qt::SkipEmptyParts);
    return lines.join(u'\n').count(twoSentences) * 5 > lines.size();
}

/// Returns all pages with text, separated by empty lines. They keep their layout, so that tables stay readable. Only
/// articles in columns don't, because it would mix them up.
Task<QString> readPdf(QString path, std::stop_token stop)
{
    co_await onWorker([path] {
        QFile file(path);
        open(file);
    });
    QStringList pages = co_await pagesOf(path, {}, stop);
    if (pages.isEmpty())
        throw AttachmentReader::Refused(qtTrId("chat.brokenPdf").arg(QFileInfo(path).fileName()));
    const QStringList laidOut = co_await pagesOf(path, {u"-layout"_s}, stop);
    for (qsizetype i = 0; i < std::min(pages.size(), laidOut.size()); ++i) {
        if (!hasColumns(laidOut[i]))
            pages[i] = laidOut[i];
    }
    for (QString& page : pages)
        page = withoutOuterBlankLines(page);
    pages.removeAll(QString());
    co_return pages.join(u"\n\n"_s);
}

} // namespace

Task<ChatAttachment> AttachmentReader::read(QString path, std::stop_token stop)
{
    const QFileInfo file(path);
    QString text;
    if (file.suffix().toLower() == u"pdf")
        text = co_await readPdf(path, stop);
    else
        text = co_await onWorker([path] { return readText(path); });
    if (text.trimmed().isEmpty())
        throw Refused(qtTrId("chat.emptyFile").arg(file.fileName()));
    co_return co_await onWorker([name = file.fileName(), text] { return attachmentOf(name, text); });
}
