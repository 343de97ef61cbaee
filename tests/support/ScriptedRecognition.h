/*
 * Replaces picture recognition with known results. `saveScreenshot` puts the text into the
 * picture's metadata, and the reader takes it from there without looking at pixels, so both must
 * use the same key. The classifier gives its `labels` for any picture.
 */
#pragma once

#include "base/Error.h"
#include "platform/ImageClassifier.h"
#include "platform/TextRecognizer.h"

/// Returns the words that `saveScreenshot` has stored in a picture, and fails if there are none.
class ScriptedScreenshotReader : public TextRecognizer
{
public:
    Task<bool> isAvailable() override { co_return true; }

    Task<QStringList> recognize(QImage picture, std::stop_token) override
    {
        if (picture.textKeys().isEmpty())
            throw Error(QStringLiteral("The recogniser has no data"));
        // Each line of the saved text becomes one entry, including empty lines.
        co_return picture.text(QStringLiteral("words")).split(u'\n');
    }
};

class ScriptedImageClassifier : public ImageClassifier
{
public:
    QList<ImageLabel> labels;

    bool isAvailable() const override { return true; }
    Task<QList<ImageLabel>> classify(QImage, std::stop_token) override { co_return std::as_const(labels); }
};

inline void saveScreenshot(const QString& path, const QString& text)
{
    QImage picture(8, 8, QImage::Format_RGB32);
    picture.fill(Qt::white);
    // Without text, no key is written, which makes the reader throw for this picture.
    if (!text.isEmpty())
        picture.setText(QStringLiteral("words"), text);
    picture.save(path, "PNG");
}
