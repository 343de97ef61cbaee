#pragma once

#include <gtest/gtest.h>
#include <QAbstractButton>
#include <QApplication>
#include <QDialog>
#include <QKeyEvent>
#include <QTextEdit>

inline QDialog* shownAlert()
{
    for (QWidget* window : QApplication::topLevelWidgets())
        if (auto* alert = qobject_cast<QDialog*>(window); alert && alert->isVisible())
            return alert;
    return nullptr;
}

/// The complete text of the alert.
inline QString shownText()
{
    QString text;
    for (const auto* view : shownAlert()->findChildren<QTextEdit*>())
        text += view->toPlainText() + u'\n';
    return text;
}

/// The button with this text, if there is one.
inline QAbstractButton* shownButton(const QString& text)
{
    for (auto* button : shownAlert()->findChildren<QAbstractButton*>())
        if (button->text() == text)
            return button;
    return nullptr;
}

/// Clicks the button with this text. "Return" means the Enter key instead.
inline void press(const QString& button)
{
    if (auto* match = shownButton(button))
        return match->click();
    if (button != QStringLiteral("Return")) {
        ADD_FAILURE() << "no button " << button.toStdString();
        return shownAlert()->reject();
    }
    QKeyEvent key(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
    QApplication::sendEvent(shownAlert()->focusWidget(), &key);
}
