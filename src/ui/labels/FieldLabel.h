#pragma once

#include "ui/labels/Label.h"

/// The name of a field, on the line of the field's text or of its first one: a form by itself would put it higher.
class FieldLabel : public Label
{
public:
    FieldLabel(const QString& text, QWidget* field) : Label(text, Theme::Text::body, Tone::secondary)
    {
        const bool hasLines = field->sizeHint().height() > Theme::controlHeight;
        setWordWrap(false);
        setBuddy(field);
        setAlignment(Qt::AlignLeading | Qt::AlignTop);
        setContentsMargins(0, Theme::step * 2 + (hasLines ? 2 : 0), 0, 0);
    }
};
