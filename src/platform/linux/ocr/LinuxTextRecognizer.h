#pragma once

#include "platform/TextRecognizer.h"

/// Finds the lines first, and then distributes them among several recognizers, which exist only for this picture.
class LinuxTextRecognizer : public TextRecognizer
{
public:
    Task<bool> isAvailable() override;
    Task<QStringList> recognize(QImage picture, std::stop_token stop) override;

private:
    bool m_isTesseractFound = false;
};
