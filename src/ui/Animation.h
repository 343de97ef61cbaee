#pragma once

#include <QGraphicsEffect>
#include <QVariantAnimation>

/// Moves a widget while it's visible, unless the user has turned off animations on their desktop.
class Animation : public QGraphicsEffect
{
public:
    enum class Kind {
        pulse,  ///< grows and shrinks, again and again
        fade,   ///< grows paler and returns, again and again
        bounce, ///< starts out larger, once
    };

    Animation(Kind kind, QWidget* widget);

    /// Starts from the beginning. That also happens whenever the widget appears.
    void restart();

protected:
    void draw(QPainter* painter) override;
    QRectF boundingRectFor(const QRectF& widget) const override;
    bool eventFilter(QObject* widget, QEvent* event) override;

private:
    const Kind m_kind;
    QWidget* const m_widget;
    QVariantAnimation m_progress;
};
