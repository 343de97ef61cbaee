/*
 * Finds the visible explanation window among the top-level widgets and reads its panes.
 * `explanationTexts` needs that window to be open.
 */
#pragma once

#include "chat/explanation/ExplanationWindowController.h"
#include "ui/markdown/views/DocumentView.h"

#include <QApplication>

/// Null if it's closed.
inline QWidget* shownExplanation()
{
    for (QWidget* window : QApplication::topLevelWidgets())
        if (qobject_cast<ExplanationWindowController*>(window) && window->isVisible())
            return window;
    return nullptr;
}

/// The texts in its panes, from top to bottom.
inline QStringList explanationTexts()
{
    QStringList texts;
    for (auto* view : shownExplanation()->findChildren<DocumentView*>()) {
        // The text is read through the selection, so everything is selected first. Afterwards the
        // selection is empty, whatever it was before.
        view->showSelection(0, view->length());
        if (view->isVisible())
            texts.append(view->selectedText());
        view->showSelection(0, 0);
    }
    return texts;
}
