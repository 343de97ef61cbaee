#pragma once

#include <QBasicTimer>
#include <QWidget>

/// Turns while Quorin is working and the progress isn't known. Hide it when the work is done.
class Spinner : public QWidget
{
    Q_OBJECT

public:
    explicit Spinner(int size = 16);

protected:
    void paintEvent(QPaintEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    QBasicTimer m_timer;
    int m_step = 0;
};
