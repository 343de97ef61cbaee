#pragma once

#include <array>
#include <QVariantAnimation>
#include <QWidget>

/// Bars that rise and fall with the voice. They move only while there is something to hear.
class AudioLevelView : public QWidget
{
    Q_OBJECT

public:
    explicit AudioLevelView(QWidget* parent = nullptr);

    /// From silence, 0, to as loud as it gets, 1.
    void setLevel(double level);

protected:
    void paintEvent(QPaintEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    using Heights = std::array<double, 7>;

    static Heights heights(double level);
    Heights shown() const;

    Heights m_from;
    Heights m_to;
    QVariantAnimation m_motion;
};
