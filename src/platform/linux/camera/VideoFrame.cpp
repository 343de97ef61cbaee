/*
 * Turns the bytes of a camera frame into an image. Formats in the table of layouts are reduced to
 * their brightness, and anything else is decoded as a JPEG, so check a format with canRead first.
 */
#include "platform/linux/camera/VideoFrame.h"

#include <algorithm>
#include <linux/videodev2.h>

namespace {

/// The position of the first pixel's brightness in a line, and the distance to the next one.
struct Layout
{
    quint32 format;
    int offset;
    int step;
};

// YUYV has brightness in bytes 0, 2, 4 and so on, and UYVY in bytes 1, 3, 5. NV12 and YUV420 begin
// with all the brightness values, so the colors after them are ignored.
constexpr Layout layouts[] = {
    {V4L2_PIX_FMT_YUYV, 0, 2}, {V4L2_PIX_FMT_UYVY, 1, 2},   {V4L2_PIX_FMT_GREY, 0, 1},
    {V4L2_PIX_FMT_NV12, 0, 1}, {V4L2_PIX_FMT_YUV420, 0, 1},
};

const Layout* layoutOf(const v4l2_pix_format& format)
{
    const Layout* found = std::ranges::find(layouts, format.pixelformat, &Layout::format);
    return found == std::end(layouts) ? nullptr : found;
}

} // namespace

bool VideoFrame::canRead(const v4l2_pix_format& format)
{
    return layoutOf(format) || format.pixelformat == V4L2_PIX_FMT_MJPEG || format.pixelformat == V4L2_PIX_FMT_JPEG;
}

QImage VideoFrame::image(QByteArrayView bytes, const v4l2_pix_format& format)
{
    const Layout* layout = layoutOf(format);
    if (!layout)
        return QImage::fromData(bytes, "JPEG");

    // Lines may be padded, so the driver's length counts unless it's too small for the pixels. For
    // YUYV, 1280 pixels need at least 2560 bytes.
    const qsizetype lineSize = std::max<qsizetype>(format.bytesperline, qsizetype(format.width) * layout->step);
    // With 2560 bytes per line, 720 lines need 1,843,200 bytes. One byte less gives only 719 whole
    // lines, and a null image.
    if (lineSize == 0 || bytes.size() / lineSize < format.height)
        return {};
    QImage image(int(format.width), int(format.height), QImage::Format_Grayscale8);
    for (int y = 0; y < image.height(); ++y) {
        const char* from = bytes.data() + y * lineSize + layout->offset;
        uchar* to = image.scanLine(y);
        for (int x = 0; x < image.width(); ++x)
            to[x] = uchar(from[x * layout->step]);
    }
    return image;
}
