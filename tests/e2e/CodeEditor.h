#pragma once

#include "e2e/Program.h"
#include "platform/Workspace.h"
#include "support/Await.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPlainTextEdit>

/// A window that Quorin takes for a code editor's, with all of its text selected.
class CodeEditor : public QPlainTextEdit
{
public:
    CodeEditor(const QString& text, const QString& title) : QPlainTextEdit(text) { setWindowTitle(title); }

    /// Ends when it has the keyboard and the window manager has announced that, which is what Quorin goes by.
    [[nodiscard]] bool open(const QString& windowClass)
    {
        using namespace Qt::StringLiterals;
        show();
        const bool isInFront = waitUntil([this] {
            const std::optional<Application> front = Workspace::shared().frontmostApplication();
            return isActiveWindow() && front && front->window == winId();
        });
        // Only now, when Qt is done with giving it a class of its own.
        const QString window = QString::number(winId());
        output(u"xdotool"_s, {u"set_window"_s, u"--class"_s, windowClass, u"--classname"_s, windowClass, window});
        // By the key: only then Qt marks it for other programs.
        QKeyEvent all(QEvent::KeyPress, Qt::Key_A, Qt::ControlModifier);
        QApplication::sendEvent(this, &all);
        return isInFront;
    }
};
