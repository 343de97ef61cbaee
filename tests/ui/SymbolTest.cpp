/*
 * Draws each symbol in red and counts the pixels of exactly that red, so a blank or wrongly
 * colored symbol fails.
 */
#include "ui/Symbol.h"

#include <gtest/gtest.h>
#include <QImage>
#include <QMetaEnum>

TEST(SymbolTest, DrawsEverySymbolInTheRequestedColor)
{
    const QMetaEnum names = QMetaEnum::fromType<Symbol>();
    // Symbol(i) takes an index for a value, which needs an enum that counts up from zero without
    // gaps.
    for (int i = 0; i < names.keyCount(); ++i) {
        const QImage image = icon(Symbol(i), DynamicColor(0xFF0000, 0xFF0000)).pixmap(32, 32).toImage();
        int solidPixels = 0;
        for (int y = 0; y < image.height(); ++y) {
            for (int x = 0; x < image.width(); ++x)
                solidPixels += image.pixelColor(x, y) == QColor(Qt::red);
        }
        EXPECT_GT(solidPixels, 40) << names.key(i);
    }
}
