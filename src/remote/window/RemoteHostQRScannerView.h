#pragma once

#include "base/Task.h"

#include <QImage>
#include <QWidget>

/// Shows the camera's picture while this view is visible, and reports the first QR code each time the view is shown.
class RemoteHostQRScannerView : public QWidget
{
    Q_OBJECT

public:
    RemoteHostQRScannerView();
    ~RemoteHostQRScannerView() override;

Q_SIGNALS:
    void scanned(const QString& text);
    void failed(const QString& message);

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    Task<> streamFrames(std::stop_token stop);
    Task<> showFrame(QImage frame, std::stop_token stop);

    QImage m_frame;
    bool m_isReading = false;
    std::stop_source m_scanStop;
};
