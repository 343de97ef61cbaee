#pragma once

#include <QImage>

namespace tesseract {
class TessBaseAPI;
}

/// A recognizer that may only be used on the thread that created it. The library is loaded when the first one is
/// created, because loading it at startup, along with its image libraries, would take too long.
class Tesseract
{
public:
    /// Takes languages in the form "eng+deu". Throws an Error if the library or the data is missing.
    explicit Tesseract(const QByteArray& languages);
    ~Tesseract();
    Q_DISABLE_COPY_MOVE(Tesseract)

    bool isInstalled(const QByteArray& language) const;

    // The pictures have to be `Format_Grayscale8`, with dark text on a light background.
    /// Where the lines of text are, in reading order.
    QList<QRect> findLines(const QImage& page);
    QString readLine(const QImage& line);

private:
    void setPicture(const QImage& picture);

    tesseract::TessBaseAPI* const m_engine;
};
