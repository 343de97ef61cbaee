#pragma once

#include <linux/videodev2.h>
#include <memory>
#include <QImage>
#include <span>
#include <vector>

/// A V4L2 device that streams into mapped buffers. The calls block, and throw a CameraError.
class VideoDevice
{
public:
    /// The first device that can film. Cameras also have devices that can't.
    static std::shared_ptr<VideoDevice> openFirst();

    explicit VideoDevice(const QString& path);
    ~VideoDevice();
    Q_DISABLE_COPY_MOVE(VideoDevice)

    /// Null if there was no valid frame within a fifth of a second.
    QImage nextFrame();

private:
    bool canCapture() const;
    void chooseFormat();
    void startStreaming();
    void control(unsigned long request, void* argument) const;

    int m_descriptor;
    v4l2_pix_format m_format{};
    std::vector<std::span<char>> m_buffers;
};
