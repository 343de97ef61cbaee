#include "ui/controls/Button.h"

Button::Button(const QString& text, Kind kind, QWidget* parent) : QPushButton(text, parent), m_kind(kind) {}

void Button::setKind(Kind kind)
{
    m_kind = kind;
    update();
}
