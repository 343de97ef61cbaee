#pragma once

#include "ui/Theme.h"

#include <QLabel>

/// Text in one of the theme's sizes, always taken as plain text, and broken into lines where it is too long.
class Label : public QLabel
{
    Q_OBJECT

public:
    enum class Tone { normal, secondary, accent, warning, danger };

    /// Captions are secondary unless told otherwise.
    explicit Label(const QString& text = {}, Theme::Text size = Theme::Text::body, QWidget* parent = nullptr);
    Label(const QString& text, Theme::Text size, Tone tone, QWidget* parent = nullptr);

    void setTone(Tone tone);
};
