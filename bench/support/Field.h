#pragma once

#include "Timing.h"

#include <optional>
#include <QPlainTextEdit>

/// A text field that remembers when it received the keystrokes for copying and pasting.
class Field : public QPlainTextEdit
{
public:
    std::optional<Clock::time_point> copyTime;
    std::optional<Clock::time_point> pasteTime;

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->matches(QKeySequence::Copy))
            copyTime = Clock::now();
        if (event->matches(QKeySequence::Paste))
            pasteTime = Clock::now();
        QPlainTextEdit::keyPressEvent(event);
    }
};
