#pragma once

#include <QAbstractButton>
#include <QApplication>

/// The visible button with this text. Null if there's none.
inline QAbstractButton* overlayButton(const QString& text)
{
    for (QWidget* widget : QApplication::allWidgets())
        if (auto* button = qobject_cast<QAbstractButton*>(widget);
            button && button->isVisible() && button->text() == text)
            return button;
    return nullptr;
}
