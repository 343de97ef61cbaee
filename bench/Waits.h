#pragma once

#include <algorithm>
#include <chrono>
#include <optional>
#include <QPlainTextEdit>
#include <vector>

// For measuring how long the built program keeps its user waiting.

using Clock = std::chrono::steady_clock;

inline double milliseconds(Clock::duration duration)
{
    return std::chrono::duration<double, std::milli>(duration).count();
}

inline double median(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
}

/// Remembers when the keystrokes for copying and pasting came.
class Field : public QPlainTextEdit
{
public:
    std::optional<Clock::time_point> copied;
    std::optional<Clock::time_point> pasted;

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->matches(QKeySequence::Copy))
            copied = Clock::now();
        if (event->matches(QKeySequence::Paste))
            pasted = Clock::now();
        QPlainTextEdit::keyPressEvent(event);
    }
};
