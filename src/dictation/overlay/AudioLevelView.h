#pragma once

#include <array>
#include <QVariantAnimation>
#include <QWidget>

/// Bars that rise and fall with the user's voice. They only move while there's something to hear.
class AudioLevelView : public QWidget
{
public:
    explicit AudioLevelView(QWidget* parent = nullptr);

    /// From 0 for silence to 1 for the loudest level.
    void setLevel(double level);

protected:
    void paintEvent(QPaintEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    using Heights = std::array<double, 7>;

    static Heights heights(double level);
    Heights currentHeights() const;

    Heights m_from;
    Heights m_to;
    QVariantAnimation m_animation;
};
