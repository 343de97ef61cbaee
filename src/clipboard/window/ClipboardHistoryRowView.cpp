#include "clipboard/window/ClipboardHistoryRowView.h"

#include "base/EnumTable.h"
#include "clipboard/ClipboardResults.h"
#include "clipboard/ClipboardRowTexts.h"
#include "ui/style/Shapes.h"
#include "ui/Symbol.h"

#include <QAbstractItemView>
#include <QGuiApplication>
#include <QHelpEvent>
#include <QScrollBar>
#include <QTextLayout>
#include <QToolTip>

using Action = ClipboardHistoryRowView::Action;

namespace {

constexpr int padding = Theme::step + 2;
constexpr int gapBetweenRows = 2;
constexpr int buttonSize = Theme::step * 6;
constexpr int iconColumn = Theme::step * 10;
constexpr int buttonColumn = buttonSize * 3 + Theme::step * 3;
constexpr QSize iconSize(16, 16);

constexpr auto typeSymbols = enumTable<ClipboardContentType, Symbol>({
    {ClipboardContentType::text, Symbol::document},
    {ClipboardContentType::code, Symbol::code},
    {ClipboardContentType::url, Symbol::link},
    {ClipboardContentType::filePath, Symbol::folder},
});

struct RowButton
{
    Action action;
    Symbol symbol;
    const char* name;
};

constexpr RowButton buttons[] = {
    {Action::pin, Symbol::pin, QT_TRID_NOOP("clipboardHistory.pin")},
    {Action::copy, Symbol::copy, QT_TRID_NOOP("common.copy")},
    {Action::remove, Symbol::trash, QT_TRID_NOOP("clipboardHistory.delete")},
};
static_assert(isInEnumOrder(buttons, &RowButton::action));

QRect mirrored(const QRect& part, const QRect& row)
{
    return QStyle::visualRect(QGuiApplication::layoutDirection(), row, part);
}

int lineHeight(Theme::Text size)
{
    return QFontMetrics(Theme::font(size)).height();
}

/// Splits the text into what fits on one line and the rest.
std::pair<QString, QString> splitAfterFirstLine(const QString& preview, int width)
{
    const QString text = preview.simplified();
    QTextLayout layout(text, Theme::font(Theme::Text::body));
    QTextOption wrapping;
    wrapping.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    layout.setTextOption(wrapping);
    layout.beginLayout();
    QTextLine line = layout.createLine();
    line.setLineWidth(width);
    return {text.first(line.textLength()).trimmed(), text.sliced(line.textLength())};
}

/// Draws a line of text at the top of the space, and shrinks the space to what's left.
void drawLine(QPainter& painter, QRect& space, const QString& text)
{
    const QFontMetrics metrics = painter.fontMetrics();
    const Qt::Alignment side = QStyle::visualAlignment(QGuiApplication::layoutDirection(), Qt::AlignLeft);
    painter.drawText(space, side | Qt::AlignAbsolute | Qt::AlignTop | Qt::TextSingleLine,
                     metrics.elidedText(text, Qt::ElideRight, space.width()));
    space.setTop(space.top() + metrics.height());
}

} // namespace

ClipboardHistoryRowView::ClipboardHistoryRowView(const ClipboardResults& results, QAbstractItemView* list)
    : QStyledItemDelegate(list), m_results(results), m_list(*list)
{
}

QRect ClipboardHistoryRowView::buttonRect(Action button, const QRect& row)
{
    const int left = row.right() - Theme::step * 2 - buttonSize * (int(std::size(buttons)) - int(button));
    return mirrored({left, row.center().y() - buttonSize / 2, buttonSize, buttonSize}, row);
}

Action ClipboardHistoryRowView::actionAt(const QPoint& position, const QRect& row)
{
    for (const RowButton& button : buttons) {
        if (buttonRect(button.action, row).contains(position))
            return button.action;
    }
    return Action::paste;
}

int ClipboardHistoryRowView::textWidth() const
{
    // Leave room for the scroll bar, because it only appears once the rows have their heights.
    return m_list.maximumViewportSize().width() - m_list.verticalScrollBar()->sizeHint().width() - iconColumn -
           buttonColumn;
}

QSize ClipboardHistoryRowView::sizeHint(const QStyleOptionViewItem&, const QModelIndex& index) const
{
    const int lines = splitAfterFirstLine(index.data().toString(), textWidth()).second.isEmpty() ? 1 : 2;
    return {0, lines * lineHeight(Theme::Text::body) + lineHeight(Theme::Text::caption) + padding * 2 + gapBetweenRows};
}

void ClipboardHistoryRowView::paint(QPainter* painter, const QStyleOptionViewItem& option,
                                    const QModelIndex& index) const
{
    const ClipboardItem& item = m_results.item(index);
    const QRect row = option.rect.adjusted(0, 0, 0, -gapBetweenRows);
    painter->save();
    if (option.state & QStyle::State_Selected)
        Shapes::box(*painter, row, Theme::controlRadius, Theme::Color::selection);
    else if (isUnderPointer(option.rect))
        Shapes::box(*painter, row, Theme::controlRadius, Theme::Color::hoverTint);
    if (option.state & QStyle::State_HasFocus)
        Shapes::focusRing(*painter, row, Theme::controlRadius);
    drawIcon(*painter, mirrored({row.topLeft(), QSize(iconColumn, row.height())}, row),
             icon(typeSymbols[int(item.contentType)]), iconSize, Theme::Color::secondaryText);
    paintButtons(*painter, option.rect, item.isPinned);

    QRect space = mirrored(row.adjusted(iconColumn, padding, -buttonColumn, 0), row);
    const QString preview = index.data().toString();
    const auto [first, rest] = splitAfterFirstLine(preview, textWidth());
    // An entry's text can run in a different direction from the window's language.
    painter->setLayoutDirection(preview.isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight);
    painter->setFont(Theme::font(Theme::Text::body));
    painter->setPen(Theme::Color::text);
    drawLine(*painter, space, first);
    if (!rest.isEmpty())
        drawLine(*painter, space, rest);
    painter->setLayoutDirection(option.direction);
    painter->setFont(Theme::font(Theme::Text::caption));
    painter->setPen(Theme::Color::secondaryText);
    drawLine(*painter, space, ClipboardRowTexts::subtitle(item));
    painter->restore();
}

bool ClipboardHistoryRowView::isUnderPointer(const QRect& area) const
{
    const QWidget& rows = *m_list.viewport();
    return rows.underMouse() && area.contains(rows.mapFromGlobal(QCursor::pos()));
}

void ClipboardHistoryRowView::paintButtons(QPainter& painter, const QRect& row, bool isPinned) const
{
    const bool isHovered = isUnderPointer(row);
    for (const RowButton& button : buttons) {
        const bool isOn = isPinned && button.action == Action::pin;
        const QRect area = buttonRect(button.action, row);
        if (isUnderPointer(area))
            Shapes::box(painter, area, Theme::controlRadius, Theme::Color::pressedTint);
        if (isHovered || isOn)
            drawIcon(painter, area, icon(button.symbol), iconSize,
                     isOn ? Theme::Color::accentText : Theme::Color::secondaryText);
    }
}

bool ClipboardHistoryRowView::helpEvent(QHelpEvent* event, QAbstractItemView* view, const QStyleOptionViewItem& option,
                                        const QModelIndex& index)
{
    const Action action = actionAt(event->pos(), option.rect);
    if (event->type() != QEvent::ToolTip || !index.isValid() || action == Action::paste)
        return false;
    QToolTip::showText(event->globalPos(), qtTrId(buttons[int(action)].name), view->viewport(),
                       buttonRect(action, option.rect));
    return true;
}
