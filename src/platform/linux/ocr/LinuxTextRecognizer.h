#pragma once

#include "platform/TextRecognizer.h"

/// Finds the lines first, then shares them among several recognisers, which live for this picture only.
class LinuxTextRecognizer : public TextRecognizer
{
public:
    Task<bool> isAvailable() override;
    Task<QStringList> recognize(QImage picture, std::stop_token stop) override;

private:
    bool m_isFound = false;
};
