#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QImage>

/// Reads the text in pictures of screens. Runs on this computer.
class TextRecognizer : public Service<TextRecognizer>
{
public:
    static std::unique_ptr<TextRecognizer> forThisDesktop();
    virtual ~TextRecognizer() = default;

    /// Whether the engine and its data for English are installed. Checking this loads the engine.
    virtual Task<bool> isAvailable() = 0;

    /// The lines in reading order, or none after a stop. Reads English, and also the user's language if its data is
    /// installed. Throws an Error if the engine or its data for English is missing.
    virtual Task<QStringList> recognize(QImage picture, std::stop_token stop = {}) = 0;
};
