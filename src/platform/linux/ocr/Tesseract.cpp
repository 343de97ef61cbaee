#include "platform/linux/ocr/Tesseract.h"

#include "base/Error.h"

#include <QLibrary>
#include <tesseract/capi.h>

using namespace Qt::StringLiterals;

namespace {
QFunctionPointer resolve(const char* function)
{
    return QLibrary::resolve(u"tesseract"_s, TESSERACT_MAJOR_VERSION, function);
}

/// A function of the C interface, with the type that its header gives it.
#define LOADED(function) reinterpret_cast<decltype(&function)>(resolve(#function))

TessBaseAPI* newEngine()
{
    const auto create = LOADED(TessBaseAPICreate);
    if (!create)
        throw Error(u"Tesseract is not installed"_s);
    // No OpenMP on this thread: each recogniser would take four cores, and be no faster for it.
    if (const auto limitNesting = reinterpret_cast<void (*)(int)>(resolve("omp_set_max_active_levels")))
        limitNesting(0);
    return create();
}
} // namespace

Tesseract::Tesseract(const QByteArray& languages) : m_engine(newEngine())
{
    if (LOADED(TessBaseAPIInit2)(m_engine, nullptr, languages.constData(), tesseract::OEM_LSTM_ONLY) != 0) {
        LOADED(TessBaseAPIDelete)(m_engine);
        throw Error(u"Tesseract has no data for "_s + QString::fromLatin1(languages));
    }
    LOADED(TessBaseAPISetVariable)(m_engine, "tessedit_do_invert", "0"); // it would read doubtful lines twice
}

Tesseract::~Tesseract()
{
    LOADED(TessBaseAPIDelete)(m_engine);
}

bool Tesseract::isInstalled(const QByteArray& language) const
{
    char** const installed = LOADED(TessBaseAPIGetAvailableLanguagesAsVector)(m_engine);
    bool isFound = false;
    for (char** name = installed; *name; ++name)
        isFound |= language == *name;
    LOADED(TessDeleteTextArray)(installed);
    return isFound;
}

QList<QRect> Tesseract::findLines(const QImage& page)
{
    LOADED(TessBaseAPISetPageSegMode)(m_engine, tesseract::PSM_AUTO);
    setPicture(page);
    TessPageIterator* const line = LOADED(TessBaseAPIAnalyseLayout)(m_engine);
    if (!line)
        return {};
    QList<QRect> lines;
    do {
        int left, top, right, bottom;
        if (tesseract::PTIsTextType(LOADED(TessPageIteratorBlockType)(line)) &&
            LOADED(TessPageIteratorBoundingBox)(line, tesseract::RIL_TEXTLINE, &left, &top, &right, &bottom))
            lines.append({left, top, right - left, bottom - top});
    } while (LOADED(TessPageIteratorNext)(line, tesseract::RIL_TEXTLINE));
    LOADED(TessPageIteratorDelete)(line);
    return lines;
}

QString Tesseract::readLine(const QImage& line)
{
    LOADED(TessBaseAPISetPageSegMode)(m_engine, tesseract::PSM_SINGLE_LINE);
    setPicture(line);
    char* const utf8 = LOADED(TessBaseAPIGetUTF8Text)(m_engine);
    const QString text = QString::fromUtf8(utf8);
    LOADED(TessDeleteText)(utf8);
    return text.trimmed();
}

void Tesseract::setPicture(const QImage& picture)
{
    LOADED(TessBaseAPISetImage)(m_engine, picture.constBits(), picture.width(), picture.height(), 1,
                                int(picture.bytesPerLine()));
    LOADED(TessBaseAPISetSourceResolution)(m_engine, 144);
}
