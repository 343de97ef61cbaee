#pragma once

#include <QImage>

namespace tesseract {
class TessBaseAPI;
}

/// One recogniser, for the thread that made it. The library is loaded with the first one: with its picture libraries
/// it would slow down every start.
class Tesseract
{
public:
    /// Languages as in "eng+deu". Throws an Error when the library or the data is missing.
    explicit Tesseract(const QByteArray& languages);
    ~Tesseract();
    Q_DISABLE_COPY_MOVE(Tesseract)

    bool isInstalled(const QByteArray& language) const;

    // Pictures are `Format_Grayscale8`, dark on light.
    /// In reading order.
    QList<QRect> findLines(const QImage& page);
    QString readLine(const QImage& line);

private:
    void setPicture(const QImage& picture);

    tesseract::TessBaseAPI* const m_engine;
};
