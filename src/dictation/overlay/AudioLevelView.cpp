/*
 * Draws seven bars whose heights follow the loudness of speech. setLevel picks new random heights,
 * and an 80 ms animation blends the heights on screen into them. Each step asks for a repaint, for
 * which paintEvent works out the blend again. A hidden widget ignores new levels.
 */
#include "dictation/overlay/AudioLevelView.h"

#include "ui/style/Shapes.h"
#include "ui/Theme.h"

#include <QRandomGenerator>

namespace {
constexpr int barWidth = 4;
constexpr int barDistance = barWidth + 3;
constexpr int lowest = 4;
constexpr int highest = 28;
} // namespace

AudioLevelView::AudioLevelView(QWidget* parent) : QWidget(parent), m_from(heights(0)), m_to(m_from)
{
    // The last bar has no gap after it, so the width is 7 * 7 - 3 = 46.
    setFixedSize(int(m_to.size()) * barDistance - (barDistance - barWidth), highest);
    m_animation.setStartValue(0.0);
    m_animation.setEndValue(1.0);
    m_animation.setDuration(80);
    connect(&m_animation, &QVariantAnimation::valueChanged, this, qOverload<>(&QWidget::update));
}

void AudioLevelView::setLevel(double level)
{
    const Heights wanted = heights(qBound(0.0, level, 1.0));
    // Level 0 gives the same heights each time, so continued silence doesn't restart the
    // animation.
    if (!isVisible() || wanted == m_to)
        return;
    // Must come before stop(): without a running animation, currentHeights returns the target, and
    // the bars would jump.
    m_from = currentHeights();
    m_to = wanted;
    m_animation.stop();
    m_animation.start();
}

/// Every bar has a random height, and those in the middle are the highest.
AudioLevelView::Heights AudioLevelView::heights(double level)
{
    Heights heights;
    const int middle = int(heights.size()) / 2;
    for (int i = 0; i < int(heights.size()); ++i) {
        const double chance = 0.4 + 0.6 * QRandomGenerator::global()->generateDouble();
        // At level 1, the middle bar gets 13.6 to 28, and the outermost bars about 11 to 22.
        const double slope = 1 - 0.6 * std::abs(i - middle) / double(heights.size());
        heights[i] = lowest + level * (highest - lowest) * chance * slope;
    }
    return heights;
}

AudioLevelView::Heights AudioLevelView::currentHeights() const
{
    const double progress =
        m_animation.state() == QVariantAnimation::Running ? m_animation.currentValue().toDouble() : 1;
    Heights heights;
    for (size_t i = 0; i < heights.size(); ++i)
        heights[i] = std::lerp(m_from[i], m_to[i], progress);
    return heights;
}

void AudioLevelView::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    double x = 0;
    for (const double height : currentHeights()) {
        Shapes::box(painter, {x, (this->height() - height) / 2, barWidth, height}, barWidth / 2.0,
                    Theme::Color::accent);
        x += barDistance;
    }
}

void AudioLevelView::hideEvent(QHideEvent*)
{
    // The bars start flat when the widget is shown again.
    m_animation.stop();
    m_to = heights(0);
}
