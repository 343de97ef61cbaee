/*
 * Paints the text against the bottom edge, so that new lines push the oldest ones out at the top,
 * and covers that edge with a gradient once the text no longer fits.
 */
#include "dictation/overlay/TranscriptionLabel.h"

#include <QPainter>

namespace {
constexpr int maxLines = 6;
} // namespace

TranscriptionLabel::TranscriptionLabel()
{
    // Large enough to read out of the corner of your eye.
    QFont font = Theme::font(Theme::Text::body);
    font.setPixelSize(16);
    setFont(font);
    setMaximumHeight(maxLines * fontMetrics().lineSpacing());
}

void TranscriptionLabel::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setPen(palette().color(foregroundRole()));
    const int whole = heightForWidth(width());
    // With eight lines of text and room for six, the rectangle starts two lines above the widget,
    // where nothing is shown.
    painter.drawText(QRect(0, height() - whole, width(), whole), int(alignment()) | Qt::TextWordWrap, text());
    if (whole <= height())
        return;

    // Older lines fade out.
    const int line = fontMetrics().lineSpacing();
    QLinearGradient fade(0, 0, 0, line * 1.5);
    fade.setColorAt(0, Theme::Color::popup);
    fade.setColorAt(1, Theme::Color::popup.withOpacity(0));
    painter.fillRect(0, 0, width(), line * 2, fade);
}
