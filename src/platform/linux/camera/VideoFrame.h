#pragma once

#include <QImage>

struct v4l2_pix_format;

/// The pixel formats of V4L2 that cameras commonly deliver.
namespace VideoFrame {

bool canRead(const v4l2_pix_format& format);

/// Only the brightness of uncompressed formats. Null for a frame that is damaged or shorter than its format says.
QImage image(QByteArrayView bytes, const v4l2_pix_format& format);

} // namespace VideoFrame
