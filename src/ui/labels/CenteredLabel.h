#pragma once

#include "ui/labels/Label.h"

class CenteredLabel : public Label
{
public:
    explicit CenteredLabel(const QString& text = {}, Theme::Text size = Theme::Text::body) : Label(text, size)
    {
        setAlignment(Qt::AlignCenter);
    }
    CenteredLabel(const QString& text, Theme::Text size, Tone tone) : CenteredLabel(text, size) { setTone(tone); }
};
