#pragma once

#include <QAbstractButton>
#include <QApplication>
#include <QLabel>

/// The visible button with this text. Null if there's none.
inline QAbstractButton* overlayButton(const QString& text)
{
    for (QWidget* widget : QApplication::allWidgets())
        if (auto* button = qobject_cast<QAbstractButton*>(widget);
            button && button->isVisible() && button->text() == text)
            return button;
    return nullptr;
}

/// Whether one of the visible labels has this text.
inline bool overlayShows(const QString& text)
{
    for (QWidget* widget : QApplication::allWidgets())
        if (auto* label = qobject_cast<QLabel*>(widget); label && label->isVisible() && label->text() == text)
            return true;
    return false;
}
