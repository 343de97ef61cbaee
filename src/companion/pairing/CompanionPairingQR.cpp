/*
 * Converts between a session's payload and a picture of its QR code. Drawing goes from the payload
 * to a matrix of modules, then to an image with one pixel per module, and finally to an enlarged
 * one. Reading is independent of that and returns whatever text the code holds, without checking
 * that it's a pairing code.
 */
#include "companion/pairing/CompanionPairingQR.h"

#include <ZXing/BitMatrix.h>
#include <ZXing/MultiFormatWriter.h>
#include <ZXing/ReadBarcode.h>

#if __has_include(<ZXing/ReaderOptions.h>) // since release 2.2
using ZXing::ReaderOptions;
#else
using ReaderOptions = ZXing::DecodeHints;
#endif

QImage CompanionPairingQR::image(const CompanionPairingSession& session, int size)
try {
    constexpr int levelM = 4; // on the library's scale from 0 to 8
    constexpr int quietZone = 4;
    const ZXing::BitMatrix modules = ZXing::MultiFormatWriter(ZXing::BarcodeFormat::QRCode)
                                         .setEccLevel(levelM)
                                         .setMargin(quietZone)
                                         .encode(session.qrPayload().toStdString(), 0, 0);
    QImage code(modules.width(), modules.height(), QImage::Format_RGB32);
    for (int y = 0; y < code.height(); ++y) {
        for (int x = 0; x < code.width(); ++x)
            code.setPixelColor(x, y, modules.get(x, y) ? Qt::black : Qt::white);
    }
    // With 65 modules, margin included, and a `size` of 300, the factor is 4 and the image is 260
    // pixels wide. If `size` is less than the module count, the factor stays 1 and the image is
    // larger than asked.
    return code.scaled(code.size() * std::max(1, size / code.width()));
} catch (const std::invalid_argument&) {
    return {};
}

QString CompanionPairingQR::textIn(const QImage& picture)
try {
    // One byte per pixel is what `Lum` stands for. Rows can have padding, so the reader also gets
    // the bytes per line.
    const QImage gray = picture.convertToFormat(QImage::Format_Grayscale8);
    const auto code = ZXing::ReadBarcode(
        {gray.constBits(), gray.width(), gray.height(), ZXing::ImageFormat::Lum, int(gray.bytesPerLine())},
        ReaderOptions().setFormats(ZXing::BarcodeFormat::QRCode));
    return code.isValid() ? QString::fromUtf8(QByteArrayView(code.bytes().data(), qsizetype(code.bytes().size())))
                          : QString();
} catch (const std::exception&) { // ZXing throws on some patterns that only resemble a code
    return {};
}
