/*
 * Compares the pixels at the tag's left edge for names that differ only in their first letter:
 * equal pixels mean an icon, different ones mean text.
 */
#include "chat/window/AttachmentTag.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(AttachmentTagTest, HidesTheIconForLongNames)
{
    const auto beginning = [](const QString& name) {
        AttachmentTag tag(name);
        tag.resize(std::min(100, tag.sizeHint().width()), tag.sizeHint().height());
        return tag.grab({8, 6, 16, 16}).toImage();
    };
    EXPECT_TRUE(beginning(u"a.c"_s) == beginning(u"b.c"_s));
    EXPECT_FALSE(beginning(u"a long name.c"_s) == beginning(u"b long name.c"_s));
}
