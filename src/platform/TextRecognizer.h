#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QImage>

/// Reads the text in pictures of screens, on this machine.
class TextRecognizer : public Service<TextRecognizer>
{
public:
    static std::unique_ptr<TextRecognizer> forThisDesktop();
    virtual ~TextRecognizer() = default;

    /// Whether the engine and its English data are installed. Finding out loads the engine.
    virtual Task<bool> isAvailable() = 0;

    /// The lines in reading order; none after a stop. Reads English and, where its data is installed, the user's
    /// language. Throws an Error when the engine or its English data is missing.
    virtual Task<QStringList> recognize(QImage picture, std::stop_token stop = {}) = 0;
};
