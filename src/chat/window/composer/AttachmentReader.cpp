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

/// Returns the proportion of a page's lines that are of this kind, from 0 to 1.
double proportionOf(const QString& page, bool (*isOne)(QStringView line))
{
    int count = 0;
    int all = 0;
    for (const QStringView line : QStringView(page).tokenize(u'\n')) {
        if (const QStringView text = line.trimmed(); !text.isEmpty()) {
            ++all;
            count += isOne(text);
        }
    }
    return double(count) / std::max(all, 1);
}

/// Most table cells are this short, and each gets its own line. In prose, only one line in thirty is.
bool isShort(QStringView line)
{
    const auto isWide = [](QChar c) { return c.unicode() >= 0x2E80; }; // like Chinese characters
    return line.size() + std::ranges::count_if(line, isWide) <= 20;
}

bool isNumericLine(QStringView line)
{
    return isShort(line) && std::ranges::any_of(line, [](QChar c) { return c.isDigit(); });
}

/// Whether the line has parts of two sentences, as articles in columns do if the layout is kept.
bool hasTwoSentences(QStringView line)
{
    static const QRegularExpression sentences(uR"(\S(?: ?\S){19,} {2,}\S(?: ?\S){19,})"_s);
    return sentences.match(line).hasMatch();
}

/// Whether a page is easier to read with its layout. An account statement may have long names, but they're next to many
/// numbers.
bool isTable(const QString& page, const QString& laidOut)
{
    return proportionOf(page, isShort) > 0.5 ||
           (proportionOf(page, isNumericLine) > 0.1 && proportionOf(laidOut, hasTwoSentences) < 0.2);
}

/// Whether a line has a number in its own cell, after another cell.
bool isRow(const QString& line)
{
    static const QRegularExpression gap(u" {2,}"_s);
    const QStringList cells = line.trimmed().split(gap);
    return !hasTwoSentences(line) && std::any_of(cells.begin() + 1, cells.end(), isNumericLine);
}

/// Returns the tables on a page that also has other text. A table has at least three rows. The line above it is
/// included, because it has the names of the columns.
QString tablesIn(const QString& laidOut)
{
    QStringList tables;
    QStringList table;
    const QStringList lines = laidOut.split(u'\n', Qt::SkipEmptyParts) << QString();
    for (const QString& line : lines) {
        if (!isRow(line)) {
            if (table.size() > 3)
                tables << table.join(u'\n');
            table.clear();
        }
        table << line;
    }
    return tables.join(u"\n\n"_s);
}

/// Returns all pages with text, separated by empty lines. Pages that are tables keep their layout. On other pages, the
/// layout would mix up articles in columns, so only the tables are repeated with it.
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
    for (qsizetype i = 0; i < std::min(pages.size(), laidOut.size()); ++i)
        pages[i] = isTable(pages[i], laidOut[i]) ? laidOut[i] : pages[i] + u'\n' + tablesIn(laidOut[i]);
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
