#include "ui/controls/Button.h"

#include <QKeyEvent>

Button::Button(const QString& text, Kind kind, QWidget* parent) : QPushButton(text, parent), m_kind(kind) {}

void Button::setKind(Kind kind)
{
    m_kind = kind;
    update();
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
