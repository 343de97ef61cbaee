#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QImage>

struct ImageLabel
{
    QString identifier;   ///< a single word: "receipt"
    float confidence = 0; ///< from 0 to 1
};

/// Recognizes what a picture shows. Runs on this computer.
class ImageClassifier : public Service<ImageClassifier>
{
public:
    static std::unique_ptr<ImageClassifier> forThisDesktop();
    virtual ~ImageClassifier() = default;

    virtual bool isAvailable() const = 0;
    /// Returns the labels in no particular order, or none if there's no classifier. Throws an Error if it fails.
    virtual Task<QList<ImageLabel>> classify(QImage picture, std::stop_token stop = {}) = 0;
};
