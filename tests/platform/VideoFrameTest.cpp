/*
 * Checks that VideoFrame turns raw camera frames into images.
 */
#include "platform/linux/camera/VideoFrame.h"

#include <gtest/gtest.h>
#include <linux/videodev2.h>

TEST(VideoFrameTest, ReadsPaddedFramesAndRejectsShortOnes)
{
    const v4l2_pix_format format{.width = 2, .height = 2, .pixelformat = V4L2_PIX_FMT_YUYV, .bytesperline = 6};
    // A row has 2 pixels of 2 bytes and 2 bytes of padding, so "c" starts the second row at byte
    // 6. Without the last 4 bytes that row is incomplete.
    const QByteArray bytes = "a.b.__c.d.__";
    const QImage image = VideoFrame::image(bytes, format);
    ASSERT_EQ(image.size(), QSize(2, 2));
    EXPECT_EQ(qGray(image.pixel(1, 0)), 'b');
    EXPECT_EQ(qGray(image.pixel(0, 1)), 'c');

    EXPECT_TRUE(VideoFrame::image(bytes.chopped(4), format).isNull());
    EXPECT_TRUE(VideoFrame::image(bytes, {.width = 2, .height = 2, .pixelformat = V4L2_PIX_FMT_MJPEG}).isNull());
}
