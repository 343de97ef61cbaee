#include "ui/controls/Button.h"

#include <QKeyEvent>

Button::Button(const QString& text, Kind kind, QWidget* parent) : QPushButton(text, parent), m_kind(kind)
{
    if (kind != Kind::tool)
        return;
    setAutoDefault(false);        // Return in a field means no symbol
    setFocusPolicy(Qt::TabFocus); // whoever clicks one goes on writing
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void Button::setKind(Kind kind)
{
    m_kind = kind;
    update();
}

void Button::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (m_turnsPages)
        mousePressEvent(event);
}

void Button::keyPressEvent(QKeyEvent* event)
{
    // Where buttons aren't `autoDefault`, so that Return in a field presses none, Qt would also ignore it on the
    // button.
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        QPushButton::keyPressEvent(event);
    else if (!event->isAutoRepeat())
        click();
}
