/*
 * Wraps the C interface of Tesseract, whose functions are looked up in the library at run time.
 * Each object owns one engine, which `findLines` uses to split a page into lines and `readLine` to
 * read a single line. Both set their own segmentation mode and picture first, so neither depends
 * on what the other left behind. Whatever the library allocates is returned to it through its own
 * delete functions.
 */
#include "platform/linux/ocr/Tesseract.h"

#include "base/Error.h"
#include "base/LazyLibrary.h"

#include <tesseract/capi.h>

using namespace Qt::StringLiterals;

namespace {
constexpr LazyLibrary library{"tesseract", TESSERACT_MAJOR_VERSION};

TessBaseAPI* newEngine()
{
    const auto create = LOADED(library, TessBaseAPICreate);
    // The one check for a missing library. The methods can do without it, because no object exists
    // unless this has succeeded.
    if (!create)
        throw Error(u"Tesseract is not installed"_s);
    // Turn off OpenMP on this thread: each recognizer would use four cores without being any faster.
    if (const auto limitNesting = reinterpret_cast<void (*)(int)>(library.find("omp_set_max_active_levels")))
        limitNesting(0);
    return create();
}
} // namespace

Tesseract::Tesseract(const QByteArray& languages) : m_engine(newEngine())
{
    if (LOADED(library, TessBaseAPIInit2)(m_engine, nullptr, languages.constData(), tesseract::OEM_LSTM_ONLY) != 0) {
        // The destructor doesn't run if the constructor throws, so the engine has to be deleted
        // here.
        LOADED(library, TessBaseAPIDelete)(m_engine);
        throw Error(u"Tesseract has no data for "_s + QString::fromLatin1(languages));
    }
    LOADED(library, TessBaseAPISetVariable)(m_engine, "tessedit_do_invert", "0"); // or it would read some lines twice
}

Tesseract::~Tesseract()
{
    LOADED(library, TessBaseAPIDelete)(m_engine);
}

bool Tesseract::isInstalled(const QByteArray& language) const
{
    char** const installed = LOADED(library, TessBaseAPIGetAvailableLanguagesAsVector)(m_engine);
    bool isFound = false;
    // The array has no count, and ends with a null pointer.
    for (char** name = installed; *name; ++name)
        isFound |= language == *name;
    LOADED(library, TessDeleteTextArray)(installed);
    return isFound;
}

QList<QRect> Tesseract::findLines(const QImage& page)
{
    LOADED(library, TessBaseAPISetPageSegMode)(m_engine, tesseract::PSM_AUTO);
    setPicture(page);
    TessPageIterator* const line = LOADED(library, TessBaseAPIAnalyseLayout)(m_engine);
    // There's no iterator if the page has no recognizable layout, and then there's nothing to
    // delete either.
    if (!line)
        return {};
    QList<QRect> lines;
    do {
        int left, top, right, bottom;
        // Skips blocks such as pictures and rules. The library returns edges, but QRect takes a
        // size: a line from 10 to 110 is 100 wide.
        if (tesseract::PTIsTextType(LOADED(library, TessPageIteratorBlockType)(line)) &&
            LOADED(library, TessPageIteratorBoundingBox)(line, tesseract::RIL_TEXTLINE, &left, &top, &right, &bottom))
            lines.append({left, top, right - left, bottom - top});
    } while (LOADED(library, TessPageIteratorNext)(line, tesseract::RIL_TEXTLINE));
    LOADED(library, TessPageIteratorDelete)(line);
    return lines;
}

QString Tesseract::readLine(const QImage& line)
{
    LOADED(library, TessBaseAPISetPageSegMode)(m_engine, tesseract::PSM_SINGLE_LINE);
    setPicture(line);
    char* const utf8 = LOADED(library, TessBaseAPIGetUTF8Text)(m_engine);
    // Copies the text, so that the library's buffer can be deleted before returning.
    const QString text = QString::fromUtf8(utf8);
    LOADED(library, TessDeleteText)(utf8);
    return text.trimmed();
}

void Tesseract::setPicture(const QImage& picture)
{
    // The 1 is the number of bytes per pixel, which is why the pictures must be grayscale. The row
    // length is passed separately, because QImage pads rows to a multiple of four bytes: 101
    // pixels take 104.
    LOADED(library, TessBaseAPISetImage)(m_engine, picture.constBits(), picture.width(), picture.height(), 1,
                                         int(picture.bytesPerLine()));
    // Has to follow the picture, because the resolution is set for the current one.
    LOADED(library, TessBaseAPISetSourceResolution)(m_engine, 144);
}
