#pragma once

#include "ui/Theme.h"

#include <QTextEdit>

/// Plain text that can be selected. Unlike a label, it also wraps long paths, and scrolls if there are more than eight
/// lines.
class WrappedText : public QTextEdit
{
public:
    explicit WrappedText(Theme::Text size = Theme::Text::body);
};
