#pragma once

#include "ui/Theme.h"

#include <QTextEdit>

/// Plain text that can be selected. Unlike a label it also breaks a long path into lines, and scrolls beyond eight.
class WrappedText : public QTextEdit
{
public:
    explicit WrappedText(Theme::Text size = Theme::Text::body);
};
