#pragma once

#include "e2e/Program.h"
#include "platform/Workspace.h"
#include "support/Await.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPlainTextEdit>

/// A window that Quorin recognizes as a code editor. All of its text is selected.
class CodeEditor : public QPlainTextEdit
{
public:
    CodeEditor(const QString& text, const QString& title) : QPlainTextEdit(text) { setWindowTitle(title); }

    /// Waits until it has the keyboard and the window manager has announced this, because Quorin relies on that.
    [[nodiscard]] bool open(const QString& windowClass)
    {
        using namespace Qt::StringLiterals;
        show();
        const bool isInFront = waitUntil([this] {
            const std::optional<Application> front = Workspace::shared().frontmostApplication();
            return isActiveWindow() && front && front->window == winId();
        });
        // Not earlier, because Qt would replace the class with its own.
        const QString window = QString::number(winId());
        output(u"xdotool"_s, {u"set_window"_s, u"--class"_s, windowClass, u"--classname"_s, windowClass, window});
        // With the key, because Qt doesn't tell other programs about text that the code selects.
        QKeyEvent all(QEvent::KeyPress, Qt::Key_A, Qt::ControlModifier);
        QApplication::sendEvent(this, &all);
        return isInFront;
    }
};
