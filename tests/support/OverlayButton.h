#pragma once

#include <QAbstractButton>
#include <QApplication>

/// The button with this text that is on the screen; null when there is none.
inline QAbstractButton* overlayButton(const QString& text)
{
    for (QWidget* widget : QApplication::allWidgets())
        if (auto* button = qobject_cast<QAbstractButton*>(widget);
            button && button->isVisible() && button->text() == text)
            return button;
    return nullptr;
}
