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

    /// The lines in reading order; none after a stop. Reads English and, where its data is installed, the user's
    /// language. Throws an Error when the engine or its English data is missing.
    virtual Task<QStringList> recognize(QImage picture, std::stop_token stop = {}) = 0;
};
