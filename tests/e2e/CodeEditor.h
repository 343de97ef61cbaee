#pragma once

#include "e2e/Program.h"
#include "support/Await.h"

#include <QGuiApplication>
#include <QPlainTextEdit>

/// A window that Quorin takes for a code editor's, with all of its text selected.
class CodeEditor : public QPlainTextEdit
{
public:
    CodeEditor(const QString& text, const QString& title) : QPlainTextEdit(text)
    {
        setWindowTitle(title);
        selectAll();
    }

    /// Ends when it has the keyboard.
    [[nodiscard]] bool open(const QString& windowClass)
    {
        using namespace Qt::StringLiterals;
        const QString window = QString::number(winId());
        QGuiApplication::sync(); // or the class that Qt gives it could reach the X server after ours
        output(u"xdotool"_s, {u"set_window"_s, u"--class"_s, windowClass, u"--classname"_s, windowClass, window});
        show();
        return waitUntil([this] { return isActiveWindow(); });
    }
};
