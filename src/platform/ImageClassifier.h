#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QImage>

struct ImageLabel
{
    QString identifier;   ///< one word: "receipt"
    float confidence = 0; ///< from 0 to 1
};

/// Tells what a picture shows, on this machine.
class ImageClassifier : public Service<ImageClassifier>
{
public:
    static std::unique_ptr<ImageClassifier> forThisDesktop();
    virtual ~ImageClassifier() = default;

    virtual bool isAvailable() const = 0;
    /// In no order; none where this isn't available. Throws an Error when it fails.
    virtual Task<QList<ImageLabel>> classify(QImage picture, std::stop_token stop = {}) = 0;
};
