#include "platform/linux/ocr/LinuxTextRecognizer.h"

#include "base/Error.h"
#include "platform/Desktop.h"
#include "platform/linux/ocr/Tesseract.h"

#include <algorithm>
#include <malloc.h>
#include <numeric>
#include <QLocale>
#include <QScopeGuard>

namespace {
struct Page
{
    QByteArray languages;
    QList<QImage> lines;
};

/// Tesseract's name for the user's language: "deu".
QByteArray userLanguage()
{
    const QLocale locale(Desktop::shared().preferredLanguages().value(0));
    if (locale.language() == QLocale::Chinese)
        return locale.script() == QLocale::TraditionalHanScript ? "chi_tra" : "chi_sim";
    if (locale.language() == QLocale::NorwegianBokmal || locale.language() == QLocale::NorwegianNynorsk)
        return "nor";
    return QLocale::languageToCode(locale.language(), QLocale::ISO639Part2T).toLatin1();
}

QImage darkOnLight(QImage gray)
{
    qint64 sum = 0;
    for (int row = 0; row < gray.height(); ++row)
        sum = std::accumulate(gray.constScanLine(row), gray.constScanLine(row) + gray.width(), sum);
    if (sum < qint64(gray.width()) * gray.height() * 128)
        gray.invertPixels();
    return gray;
}

/// Enlarges the picture, because text on an ordinary screen is too small to be recognized well. Pictures larger than
/// full HD are enlarged less: they probably come from a high-resolution screen, and would take very long.
QImage enlarged(const QImage& picture)
{
    const double factor = std::clamp(2880.0 / std::max(picture.width(), picture.height()), 1.0, 1.5);
    return picture.scaled(picture.size() * factor, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

Page preparePage(const QImage& picture, const QByteArray& language)
{
    Tesseract engine("eng");
    Page page{.languages = "eng", .lines = {}};
    if (language != "eng" && engine.isInstalled(language))
        page.languages.prepend(language + '+');
    const QImage gray = darkOnLight(enlarged(picture).convertToFormat(QImage::Format_Grayscale8));
    // Check each line again, because a light window may have a dark sidebar.
    for (const QRect& line : engine.findLines(gray))
        page.lines.append(darkOnLight(gray.copy(line.adjusted(-4, -3, 4, 3) & gray.rect())));
    return page;
}

/// Reads every `step`th line, starting with `first`.
QStringList readEveryNthLine(const Page& page, qsizetype first, qsizetype step, std::stop_token stop)
{
    Tesseract engine(page.languages);
    QStringList texts;
    for (qsizetype line = first; line < page.lines.size() && !stop.stop_requested(); line += step)
        texts.append(engine.readLine(page.lines[line]));
    return texts;
}

/// After large blocks have been freed, glibc keeps up to 64 MB at the top of each thread's heap, where `malloc_trim`
/// has no effect. Each new worker would keep as much memory as a recognizer needs. Fixed limits, which apply to the
/// whole process, prevent that.
void limitHeapReserve()
{
    mallopt(M_TRIM_THRESHOLD, 1 << 20);
    mallopt(M_MMAP_THRESHOLD, 32 << 20); // the highest value that glibc would choose itself
}

Task<QStringList> readPage(QImage picture, std::stop_token stop)
{
    const Page page = co_await onWorker(std::bind_front(preparePage, std::move(picture), userLanguage()));
    // Leave half of the cores to speech recognition, which runs at the same time.
    const qsizetype count = std::min<qsizetype>(std::clamp(QThread::idealThreadCount() / 2, 1, 4), page.lines.size());
    std::vector<Task<QStringList>> readers;
    for (qsizetype first = 0; first < count && !stop.stop_requested(); ++first)
        readers.push_back(onWorker(std::bind_front(readEveryNthLine, page, first, count, stop)));
    QList<QStringList> shares;
    for (Task<QStringList>& reader : readers)
        shares.append(co_await reader);
    if (stop.stop_requested())
        co_return {};

    QStringList lines;
    for (qsizetype line = 0; line < page.lines.size(); ++line)
        lines.append(shares[line % count][line / count]);
    lines.removeAll(QString());
    co_return lines;
}
} // namespace

std::unique_ptr<TextRecognizer> TextRecognizer::forThisDesktop()
{
    return std::make_unique<LinuxTextRecognizer>();
}

Task<bool> LinuxTextRecognizer::isAvailable()
{
    if (m_isTesseractFound)
        co_return true;
    limitHeapReserve();
    try {
        co_await onWorker([] { const Tesseract engine("eng"); });
        m_isTesseractFound = true;
    } catch (const Error&) { // try again next time, because Tesseract may have been installed by then
    }
    co_return std::as_const(m_isTesseractFound);
}

Task<QStringList> LinuxTextRecognizer::recognize(QImage picture, std::stop_token stop)
{
    if (picture.isNull())
        co_return {};
    limitHeapReserve();
    const auto returnMemory = qScopeGuard([] { workers().start([] { malloc_trim(0); }); });
    co_return co_await readPage(std::move(picture), stop);
}
