/*
 * Finds the visible progress window, and reads or clicks its child widgets. `progressMessage` may
 * be called while it's hidden, but `cancelProgress` needs it to be shown.
 */
#pragma once

#include "ui/windows/QuickActionProgressWindow.h"

#include <QAbstractButton>
#include <QApplication>
#include <QLabel>

/// Null if it's hidden.
inline QWidget* shownProgress()
{
    for (QWidget* window : QApplication::topLevelWidgets())
        if (qobject_cast<QuickActionProgressWindow*>(window) && window->isVisible())
            return window;
    return nullptr;
}

/// Empty if it's hidden.
inline QString progressMessage()
{
    return shownProgress() ? shownProgress()->findChild<QLabel*>()->text() : QString();
}

inline void cancelProgress()
{
    // Clicks the first button found in the window, whatever its text.
    shownProgress()->findChild<QAbstractButton*>()->click();
}
