#pragma once

#include <QImage>

struct v4l2_pix_format;

/// Reads the pixel formats that V4L2 cameras commonly use.
namespace VideoFrame {

bool canRead(const v4l2_pix_format& format);

/// For uncompressed formats, the image is grayscale. Null if a frame is damaged, or shorter than its format requires.
QImage image(QByteArrayView bytes, const v4l2_pix_format& format);

} // namespace VideoFrame
