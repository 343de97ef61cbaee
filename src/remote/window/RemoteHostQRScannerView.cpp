/*
 * Streams camera frames while the view is visible, paints each one and looks for a QR code on a
 * worker. Hiding the view, destroying it or finding a code requests a stop through m_scanStop, and
 * every showing has its own stop source.
 */
#include "remote/window/RemoteHostQRScannerView.h"

#include "companion/pairing/CompanionPairingQR.h"
#include "platform/Camera.h"
#include "ui/Theme.h"

#include <QPainter>
#include <QPainterPath>
#include <QPointer>

namespace {

QString messageFor(const CameraError& error)
{
    switch (error.kind) {
    case CameraError::Kind::missing:
        return qtTrId("remote.camera.missing");
    case CameraError::Kind::unsupported:
        return qtTrId("remote.camera.unsupported");
    default:
        return qtTrId("remote.camera.unavailable").arg(error.message());
    }
}

} // namespace

RemoteHostQRScannerView::RemoteHostQRScannerView()
{
    setFixedHeight(Theme::step * 80);
}

RemoteHostQRScannerView::~RemoteHostQRScannerView()
{
    m_scanStop.request_stop();
}

void RemoteHostQRScannerView::showEvent(QShowEvent*)
{
    // A stop source can't be used again after a stop, so each showing needs a new one.
    m_scanStop = {};
    start(streamFrames(m_scanStop.get_token()), "scanning a pairing code");
}

void RemoteHostQRScannerView::hideEvent(QHideEvent*)
{
    m_scanStop.request_stop();
    // Otherwise the next showing would begin with the old picture.
    m_frame = {};
}

Task<> RemoteHostQRScannerView::streamFrames(std::stop_token stop)
{
    try {
        co_await Camera::shared().streamFrames(
            [this, stop](const QImage& frame) { start(showFrame(frame, stop), "reading a frame"); }, stop);
    } catch (const CameraError& error) {
        if (!stop.stop_requested())
            Q_EMIT failed(messageFor(error));
    }
}

Task<> RemoteHostQRScannerView::showFrame(QImage frame, std::stop_token stop)
{
    m_frame = frame;
    update();
    // Frames that arrive during a reading are painted but not read, so there's at most one reading
    // at a time.
    if (std::exchange(m_isReading, true))
        co_return;
    const QPointer self = this;
    const QString text = co_await onWorker([frame] { return CompanionPairingQR::textIn(frame); });
    if (!self)
        co_return;
    // Cleared even if the scan has been stopped, or the next showing would never read a frame.
    m_isReading = false;
    if (!text.isEmpty() && !stop.stop_requested()) {
        // Stopping first makes later frames of this showing fail the check above, so `scanned` is
        // emitted once.
        m_scanStop.request_stop();
        Q_EMIT scanned(text);
    }
}

void RemoteHostQRScannerView::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    QPainterPath shape;
    shape.addRoundedRect(rect(), Theme::cardRadius, Theme::cardRadius);
    painter.fillPath(shape, Qt::black);
    painter.setClipPath(shape);
    // Fills the view and lets the rest overhang: a 640×480 frame in a 400×400 view becomes
    // 533×400, and the clip path cuts off the sides.
    QRect filled({}, m_frame.size().scaled(size(), Qt::KeepAspectRatioByExpanding));
    filled.moveCenter(rect().center());
    painter.drawImage(filled, m_frame);
}
