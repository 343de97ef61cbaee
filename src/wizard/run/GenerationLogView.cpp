/*
 * Shows a run's log as colored text that the user can read and copy but not edit. The header and
 * the timed lines both go through append(), which writes at the end of the document in the format
 * from formatOf(). That format also carries the style's number, so recolor() can find the right
 * color again when the theme changes. An alert gets its own copy of the document, which later
 * lines don't reach.
 */
#include "wizard/run/GenerationLogView.h"

#include "base/EnumTable.h"
#include "ui/Theme.h"

#include <QRegularExpression>
#include <QScrollBar>
#include <QTextDocumentFragment>
#include <QTime>

using namespace Qt::StringLiterals;

namespace {
// The first property number that Qt leaves to applications.
constexpr int styleProperty = QTextFormat::UserProperty;

QTextCharFormat formatOf(GenerationLogStyle style)
{
    constexpr auto looks = enumTable<GenerationLogStyle, std::pair<DynamicColor, QFont::Weight>>({
        {GenerationLogStyle::normal, {Theme::Color::secondaryText, QFont::Normal}},
        {GenerationLogStyle::success, {Theme::Color::success, QFont::Bold}},
        {GenerationLogStyle::warning, {Theme::Color::warning, QFont::Medium}},
        {GenerationLogStyle::error, {Theme::Color::danger, QFont::Bold}},
    });
    const auto& [color, weight] = looks[int(style)];
    QTextCharFormat format;
    // This stores the color as it is now. It doesn't follow the theme by itself, which is why the
    // style is stored next to it.
    format.setForeground(QColor(color));
    format.setFontWeight(weight);
    format.setProperty(styleProperty, int(style));
    return format;
}

// Removes the time zone with the space and parentheses around it: "h:mm:ss AP t" becomes "h:mm:ss
// AP". If a locale puts the zone first, a space remains at the start, and trimmed() takes it off.
// The format is built once, on the first call.
QString timeOfDay()
{
    // Qt has no medium format: the short one has no seconds, and the long one includes the time zone.
    static const QString format =
        QLocale().timeFormat(QLocale::LongFormat).remove(QRegularExpression(uR"(\s*\(?t+\)?)"_s));
    return QLocale().toString(QTime::currentTime(), format).trimmed();
}
} // namespace

GenerationLogView::GenerationLogView()
{
    setReadOnly(true);
    setUndoRedoEnabled(false);
    setFont(Theme::font(Theme::Text::monospaced));
    setAccessibleName(qtTrId("codeGen.logLabel"));
    connect(&Theme::shared(), &Theme::changed, this, &GenerationLogView::recolor);
}

void GenerationLogView::setLogHeader(const QString& header)
{
    clear();
    append(header, GenerationLogStyle::normal);
}

void GenerationLogView::appendLog(const QString& line, GenerationLogStyle style)
{
    // A check mark only promotes a normal line. A style that the caller has chosen stays.
    if (style == GenerationLogStyle::normal && line.startsWith(u'✓'))
        style = GenerationLogStyle::success;
    append(u'[' + timeOfDay() + u"] "_s + line, style);
    scrollToEnd();
}

QWidget* GenerationLogView::createLogAccessoryView() const
{
    auto* copy = new GenerationLogView;
    // The fragment brings the formats along with their style numbers, so the copy can be recolored
    // too. It has no parent yet, so whoever shows it has to take it over.
    QTextCursor(copy->document()).insertFragment(QTextDocumentFragment(document()));
    copy->setFixedHeight(Theme::step * 36);
    return copy;
}

void GenerationLogView::showEvent(QShowEvent* event)
{
    QPlainTextEdit::showEvent(event);
    // Starts at the newest lines. The copy for an alert relies on this, because nothing scrolls it
    // when it's filled.
    moveCursor(QTextCursor::End);
}

void GenerationLogView::append(const QString& text, GenerationLogStyle style)
{
    QTextCursor end(document());
    end.movePosition(QTextCursor::End);
    // Read-only mode stops the user, not a cursor on the document. The line break at the end
    // leaves an empty last block, so the next text starts on its own line.
    end.insertText(text + u'\n', formatOf(style));
}

void GenerationLogView::recolor()
{
    QTextCursor line(document());
    line.beginEditBlock();
    // append() gives its whole text one format, so the format at the end of a block holds for all
    // of that block. The edit block groups the changes into one update.
    do {
        line.movePosition(QTextCursor::EndOfBlock, QTextCursor::KeepAnchor);
        line.setCharFormat(formatOf(GenerationLogStyle(line.charFormat().intProperty(styleProperty))));
    } while (line.movePosition(QTextCursor::NextBlock));
    line.endEditBlock();
}

void GenerationLogView::scrollToEnd()
{
    // Moves the scroll bar and not the text cursor, so a selection survives new lines.
    verticalScrollBar()->setValue(verticalScrollBar()->maximum());
}
