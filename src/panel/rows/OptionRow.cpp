/*
 * Builds a button that works like a radio button from an icon, a title, and a check mark. The
 * child widgets paint themselves, so the button paints only the highlight and the focus ring
 * behind them.
 */
#include "panel/rows/OptionRow.h"

#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"
#include "ui/style/Buttons.h"
#include "ui/style/Shapes.h"

#include <QHBoxLayout>

OptionRow::OptionRow(Symbol icon, const QString& title, QWidget* parent)
    : QAbstractButton(parent), m_checkMark(new SymbolView(Symbol::checked, 16, Theme::Color::accent))
{
    setAccessibleName(title);
    setCheckable(true);
    // Checking a row unchecks the others with the same parent, and a click can't uncheck the
    // chosen one.
    setAutoExclusive(true);
    // Makes Qt repaint the row when the pointer enters or leaves, which `paintEvent` relies on.
    setAttribute(Qt::WA_Hover);
    setMinimumHeight(Theme::step * 11);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(Theme::step * 4, Theme::step * 2, Theme::step * 4, Theme::step * 2);
    row->setSpacing(Theme::step * 3);
    row->addWidget(new SymbolView(icon));
    row->addWidget(new Label(title), 1);
    row->addWidget(m_checkMark);
    QSizePolicy retainedSize = m_checkMark->sizePolicy();
    // Keeps the title's width the same whether or not the mark is visible.
    retainedSize.setRetainSizeWhenHidden(true);
    m_checkMark->setSizePolicy(retainedSize);
    // A new row is unchecked, and `toggled` is sent only for changes, so the mark has to start
    // hidden.
    m_checkMark->hide();
    connect(this, &QAbstractButton::toggled, m_checkMark, &QWidget::setVisible);
}

void OptionRow::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const QRect highlightArea = rect().adjusted(Theme::step, Theme::step, -Theme::step, -Theme::step);
    if (isDown() || underMouse())
        Shapes::box(painter, highlightArea, Theme::controlRadius,
                    isDown() ? Theme::Color::pressedTint : Theme::Color::hoverTint);
    if (Buttons::showsFocus(*this))
        Shapes::focusRing(painter, highlightArea, Theme::controlRadius);
}
