#include "clipboard/ClipboardRowTexts.h"

#include "base/text/Text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype previewLength = 120;

/// Removes the first line and its line break from the text, and returns the line.
QStringView takeLine(QStringView& text)
{
    constexpr QStringView breaks = u"\n\r\v\f\u0085\u2028\u2029";
    const QStringView line(text.begin(), std::ranges::find_first_of(text, breaks));
    text = text.sliced(line.size());
    text = text.mid(text.startsWith(u"\r\n") ? 2 : 1);
    return line;
}
} // namespace

QString ClipboardRowTexts::preview(const QString& content)
{
    constexpr qsizetype maxCharacterSize = 16; // in code units: a family emoji needs that many
    QStringView text = QStringView(content).trimmed().left(previewLength * maxCharacterSize);
    QString lines = takeLine(text).toString();
    if (!text.isEmpty())
        lines.append(u' ').append(takeLine(text));
    return shortened(lines, previewLength, u"...");
}

QString ClipboardRowTexts::subtitle(const ClipboardItem& item)
{
    const QString age = relativeTimeString(item.createdAt);
    return item.sourceAppName.isEmpty() ? age : u"%1 — %2"_s.arg(item.sourceAppName, age);
}

QString ClipboardRowTexts::relativeTimeString(const QDateTime& date, const QDateTime& now)
{
    constexpr qint64 minute = 60;
    constexpr qint64 hour = 60 * minute;
    constexpr qint64 day = 24 * hour;
    const qint64 age = date.msecsTo(now) / 1000;
    if (age < minute)
        return qtTrId("clipboardHistory.justNow");
    if (age < hour)
        return qtTrId("clipboardHistory.minutesAgo").arg(age / minute);
    if (age < day)
        return qtTrId("clipboardHistory.hoursAgo").arg(age / hour);
    return age < 2 * day ? qtTrId("clipboardHistory.yesterday") : qtTrId("clipboardHistory.daysAgo").arg(age / day);
}
