#pragma once

#include "ui/labels/Label.h"

/// The name of a field, aligned with the field's text or its first line. A form layout would put it too high.
class FieldLabel : public Label
{
public:
    FieldLabel(const QString& text, QWidget* field) : Label(text, Theme::Text::body, Tone::secondary)
    {
        const bool hasSeveralLines = field->sizeHint().height() > Theme::controlHeight;
        setWordWrap(false);
        setBuddy(field);
        setAlignment(Qt::AlignLeading | Qt::AlignTop);
        setContentsMargins(0, Theme::step * 2 + (hasSeveralLines ? 2 : 0), 0, 0);
    }
};
