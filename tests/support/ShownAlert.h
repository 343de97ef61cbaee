#pragma once

#include <gtest/gtest.h>
#include <QAbstractButton>
#include <QApplication>
#include <QDialog>
#include <QKeyEvent>

inline QDialog* shownAlert()
{
    for (QWidget* window : QApplication::topLevelWidgets())
        if (auto* alert = qobject_cast<QDialog*>(window); alert && alert->isVisible())
            return alert;
    return nullptr;
}

/// Presses the button with this text, or Return where the keyboard is.
inline void press(const QString& button)
{
    for (auto* candidate : shownAlert()->findChildren<QAbstractButton*>())
        if (candidate->text() == button)
            return candidate->click();
    if (button != QStringLiteral("Return")) {
        ADD_FAILURE() << "no button " << button.toStdString();
        return shownAlert()->reject();
    }
    QKeyEvent key(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
    QApplication::sendEvent(shownAlert()->focusWidget(), &key);
}
