#pragma once

#include "ui/labels/Label.h"

/// The name of a field, on the line of the field's text: a form by itself would put it higher.
class FieldLabel : public Label
{
public:
    FieldLabel(const QString& text, QWidget* field) : Label(text, Theme::Text::body, Tone::secondary)
    {
        setWordWrap(false);
        setBuddy(field);
        setMinimumHeight(Theme::controlHeight);
    }
};
