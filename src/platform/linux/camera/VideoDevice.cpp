/*
 * Films through V4L2 with buffers that are shared with the driver. openFirst tries the devices in
 * order of their names, and chooses the format before it starts streaming, because the size of the
 * buffers depends on it. Then each call of nextFrame takes a filled buffer from the driver,
 * converts it and gives it back, so the same few buffers circulate. The ioctl requests go through
 * control, which turns a failure into a CameraError.
 */
#include "platform/linux/camera/VideoDevice.h"

#include "platform/Camera.h"
#include "platform/linux/camera/VideoFrame.h"

#include <fcntl.h>
#include <poll.h>
#include <QDir>
#include <sys/ioctl.h>
#include <sys/mman.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

constexpr v4l2_buf_type capture = V4L2_BUF_TYPE_VIDEO_CAPTURE;

// Call this right after the failure, before another call changes errno.
CameraError systemError()
{
    return CameraError(CameraError::Kind::unavailable, qt_error_string(errno));
}

} // namespace

std::shared_ptr<VideoDevice> VideoDevice::openFirst()
{
    std::optional<CameraError> firstFailure;
    for (const QFileInfo& file : QDir(u"/dev"_s).entryInfoList({u"video*"_s}, QDir::System, QDir::Name)) {
        // If a step throws, the device is destroyed before the next one is tried, which unmaps its
        // buffers and closes it.
        try {
            auto device = std::make_shared<VideoDevice>(file.filePath());
            if (!device->canCapture())
                continue;
            device->chooseFormat();
            device->startStreaming();
            return device;
        } catch (const CameraError& error) {
            if (!firstFailure)
                firstFailure.emplace(error);
        }
    }
    // Reports `missing` only if no device failed, for example because none of them can capture.
    throw firstFailure.value_or(CameraError(CameraError::Kind::missing));
}

VideoDevice::VideoDevice(const QString& path)
    : m_descriptor(::open(QFile::encodeName(path).constData(), O_RDWR | O_NONBLOCK | O_CLOEXEC))
{
    if (m_descriptor < 0)
        throw systemError();
}

VideoDevice::~VideoDevice()
{
    for (const std::span<char> buffer : m_buffers)
        ::munmap(buffer.data(), buffer.size());
    ::close(m_descriptor); // also stops the stream
}

bool VideoDevice::canCapture() const
{
    v4l2_capability device{};
    control(VIDIOC_QUERYCAP, &device);
    // `capabilities` covers the whole hardware, and `device_caps` only this device node, but the
    // latter is only filled in if the flag is set.
    const quint32 deviceCapabilities =
        device.capabilities & V4L2_CAP_DEVICE_CAPS ? device.device_caps : device.capabilities;
    return (deviceCapabilities & V4L2_CAP_VIDEO_CAPTURE) && (deviceCapabilities & V4L2_CAP_STREAMING);
}

void VideoDevice::chooseFormat()
{
    // A pairing code has too many details for 640 by 480. The driver picks the nearest format that it supports.
    for (const quint32 requested : {V4L2_PIX_FMT_MJPEG, V4L2_PIX_FMT_YUYV}) {
        v4l2_format format{.type = capture, .fmt = {.pix = {.width = 1280, .height = 720, .pixelformat = requested}}};
        control(VIDIOC_S_FMT, &format);
        // The driver overwrites the request with what it has really chosen, so check the result
        // and not what was requested.
        m_format = format.fmt.pix;
        if (VideoFrame::canRead(m_format))
            return;
    }
    throw CameraError(CameraError::Kind::unsupported);
}

void VideoDevice::startStreaming()
{
    v4l2_requestbuffers requested{.count = 3, .type = capture, .memory = V4L2_MEMORY_MMAP};
    control(VIDIOC_REQBUFS, &requested);
    // The driver may grant another number of buffers than three, and writes it to `count`.
    for (quint32 index = 0; index < requested.count; ++index) {
        v4l2_buffer buffer{.index = index, .type = capture, .memory = V4L2_MEMORY_MMAP};
        control(VIDIOC_QUERYBUF, &buffer);
        void* memory = ::mmap(nullptr, buffer.length, PROT_READ, MAP_SHARED, m_descriptor, buffer.m.offset);
        if (memory == MAP_FAILED)
            throw systemError();
        // Stored at once, so that the destructor unmaps it if a later step throws. Its position
        // equals the driver's index, which nextFrame relies on.
        m_buffers.emplace_back(static_cast<char*>(memory), buffer.length);
        control(VIDIOC_QBUF, &buffer);
    }
    int type = capture;
    control(VIDIOC_STREAMON, &type);
}

QImage VideoDevice::nextFrame()
{
    pollfd wait{.fd = m_descriptor, .events = POLLIN};
    // The short wait lets the caller notice a request to stop. A timeout and an interrupting
    // signal both give a null image.
    if (::poll(&wait, 1, 200) <= 0)
        return {};
    v4l2_buffer buffer{.type = capture, .memory = V4L2_MEMORY_MMAP};
    control(VIDIOC_DQBUF, &buffer); // fails if the camera has been unplugged
    QImage frame;
    if (buffer.index < m_buffers.size() && !(buffer.flags & V4L2_BUF_FLAG_ERROR)) {
        const std::span<char> bytes = m_buffers[buffer.index];
        frame =
            VideoFrame::image({bytes.data(), qsizetype(std::min<size_t>(buffer.bytesused, bytes.size()))}, m_format);
    }
    // Return damaged frames too, or the driver would run out of buffers. The image has its own
    // memory by now, so the driver may overwrite the buffer.
    control(VIDIOC_QBUF, &buffer);
    return frame;
}

void VideoDevice::control(unsigned long request, void* argument) const
{
    while (::ioctl(m_descriptor, request, argument) < 0) {
        if (errno != EINTR)
            throw systemError();
    }
}
