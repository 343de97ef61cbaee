#include "actions/messages/MessageText.h"

#include "actions/messages/KeyedArchive.h"
#include "base/Log.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
/// The class name and a "+" are followed by the length. That's a single byte, or a marker and then two or four bytes in
/// little-endian order.
std::optional<QString> archivedString(const QByteArray& archive)
{
    const qsizetype name = archive.indexOf("NSString");
    const qsizetype plus = name < 0 ? -1 : archive.indexOf('+', name);
    if (plus < 0 || plus + 1 == archive.size())
        return {};
    const quint8 first = archive[plus + 1];
    const int width = first == 0x81 ? 2 : first == 0x82 ? 4 : 0;
    const qsizetype start = plus + 2 + width;
    if (start > archive.size())
        return {};
    qint64 length = width == 0 ? first : 0;
    for (int index = 0; index < width; ++index)
        length |= qint64(quint8(archive[plus + 2 + index])) << (8 * index);
    if (length > archive.size() - start)
        return {};
    return QString::fromUtf8(archive.sliced(start, length));
}

QString longestReadableRun(QByteArrayView bytes)
{
    QByteArrayView longest;
    qsizetype start = 0;
    for (qsizetype at = 0; at < bytes.size(); ++at) {
        const quint8 byte = bytes[at];
        if (!((byte >= 0x20 && byte <= 0x7E) || byte == '\n' || byte == '\r' || (byte >= 0xC0 && byte <= 0xFD)))
            start = at + 1;
        else if (at + 1 - start > longest.size())
            longest = bytes.sliced(start, at + 1 - start);
    }
    return QString::fromLatin1(longest).trimmed();
}
} // namespace

std::optional<QString> MessageText::decodeAttributedBody(const QByteArray& archive)
{
    std::optional<QString> text = KeyedArchive::attributedText(archive);
    if (!text)
        text = archivedString(archive);
    if (text) {
        *text = text->remove(QChar::ObjectReplacementCharacter).trimmed(); // this character stands for an attachment
        return text->isEmpty() ? std::nullopt : text;
    }
    if (const QString run = longestReadableRun(archive); run.size() >= 3) {
        logLine(u"[Quorin-Messages] Extracted text from blob via scan: %1 characters"_s.arg(run.size()));
        return run;
    }
    logLine(u"[Quorin-Messages] Could not decode attributedBody (%1 bytes)"_s.arg(archive.size()));
    return {};
}

QString MessageText::formatRelativeDate(const QString& text, const QDateTime& now)
{
    const QDateTime date = QDateTime::fromString(text, u"yyyy-MM-dd HH:mm:ss");
    if (!date.isValid())
        return text;
    const QLocale locale;
    const QString time = locale.toString(date, u"h:mm AP");
    if (date.date() == now.date())
        return qtTrId("action.messages.today").arg(time);
    if (date.date() == now.date().addDays(-1))
        return qtTrId("action.messages.yesterday").arg(time);
    return locale.toString(date, date.addDays(7) > now ? u"dddd "_s : u"MMM d, "_s) + time;
}
