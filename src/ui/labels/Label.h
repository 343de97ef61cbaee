#pragma once

#include "ui/Theme.h"

#include <QLabel>

/// Plain text in one of the theme's sizes, which wraps if it's too long. Markup isn't interpreted.
class Label : public QLabel
{
    Q_OBJECT

public:
    enum class Tone { normal, secondary, accent, warning, danger };

    /// Captions are secondary by default.
    explicit Label(const QString& text = {}, Theme::Text size = Theme::Text::body, QWidget* parent = nullptr);
    Label(const QString& text, Theme::Text size, Tone tone, QWidget* parent = nullptr);

    void setTone(Tone tone);
};
