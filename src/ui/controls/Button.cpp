#include "ui/controls/Button.h"

#include <QKeyEvent>

Button::Button(const QString& text, Kind kind, QWidget* parent) : QPushButton(text, parent), m_kind(kind)
{
    if (kind != Kind::tool)
        return;
    setAutoDefault(false);        // Enter in a field must not press a symbol
    setFocusPolicy(Qt::TabFocus); // clicking a symbol doesn't interrupt typing
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void Button::setKind(Kind kind)
{
    m_kind = kind;
    update();
}

void Button::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (m_acceptsDoubleClicks)
        mousePressEvent(event);
}

void Button::keyPressEvent(QKeyEvent* event)
{
    // Most windows turn off `autoDefault`, so that Enter in a field doesn't press a button. Qt then ignores Enter on
    // the button itself, too, so handle it here.
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        QPushButton::keyPressEvent(event);
    else if (!event->isAutoRepeat())
        click();
}
