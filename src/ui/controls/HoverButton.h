#pragma once

#include "ui/controls/Button.h"
#include "ui/Theme.h"

/// A large button that changes its color under the pointer, as in the sidebar and the grid of quick actions.
class HoverButton : public Button
{
public:
    explicit HoverButton(const QString& text = {}, QWidget* parent = nullptr);

    /// After changing one of these on a visible button, call `update()`.
    DynamicColor normalBackgroundColor = Theme::Color::accentSoft;
    DynamicColor hoverBackgroundColor = Theme::Color::accentFill;
    DynamicColor normalTextColor = Theme::Color::text;
    DynamicColor hoverTextColor = Theme::Color::onFill;
    Qt::Alignment contentAlignment = Qt::AlignCenter;

    QSize sizeHint() const override;
    /// May be narrower than the text, which then ends in an ellipsis.
    QSize minimumSizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;
};
