/*
 * Turns a picture file into the text and labels that a name can be based on. `read` waits for its
 * turn, loads the picture on a worker, and passes it to both text recognition and classification.
 * Each of these logs an `Error` and gives an empty result instead, so one half is still usable
 * when the other fails. Weak results are dropped here, so callers only need to check for
 * emptiness.
 */
#include "screenshots/ScreenshotOCRService.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "platform/ImageClassifier.h"
#include "platform/TextRecognizer.h"

#include <algorithm>
#include <map>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype minTextLength = 25;
constexpr float minConfidence = 0.3F;

/// Labels that say little about a picture. They're only used if there are no others.
constexpr QStringView genericLabels[] = {
    u"animal", u"mammal", u"machine", u"vehicle", u"outdoor", u"indoor",   u"land",   u"sky",      u"water", u"grass",
    u"plant",  u"tree",   u"food",    u"sport",   u"text",    u"document", u"nature", u"building", u"person"};

// Whitespace at the ends doesn't count towards the minimum: 24 remaining characters give an empty
// string, 25 give the text.
Task<QString> extractText(QImage picture, std::stop_token stop)
{
    try {
        const QString text =
            (co_await TextRecognizer::shared().recognize(std::move(picture), stop)).join(u'\n').trimmed();
        const qsizetype length = characterCount(text);
        logLine(u"[Quorin-Screenshot] OCR text (%1 chars)"_s.arg(length));
        co_return length >= minTextLength ? text : QString();
    } catch (const Error& error) {
        logLine(u"[Quorin-Screenshot] OCR failed: "_s + error.message());
        co_return {};
    }
}

// Specific labels win over generic ones, whatever their confidence. With "tree" at 0.9, "cat" at
// 0.5 and "dog" at 0.2, "dog" is dropped as too uncertain, and the result is just "cat".
QStringList chooseLabels(const QList<ImageLabel>& labels)
{
    std::multimap<float, QString, std::greater<>> ranking; // labels with the same confidence stay in order
    for (const ImageLabel& label : labels) {
        if (label.confidence >= minConfidence)
            ranking.emplace(label.confidence, label.identifier);
    }
    QStringList specific;
    QStringList generic;
    // The generic labels are lowercase, so the comparison needs `toLower`, but the label keeps its
    // own spelling.
    for (const auto& [confidence, identifier] : ranking)
        (std::ranges::count(genericLabels, identifier.toLower()) ? generic : specific) << identifier;
    return specific.isEmpty() ? generic.mid(0, 2) : specific.mid(0, 3);
}

Task<QStringList> classifyImage(QImage picture, std::stop_token stop)
{
    if (!ImageClassifier::shared().isAvailable())
        co_return {};
    try {
        co_return chooseLabels(co_await ImageClassifier::shared().classify(std::move(picture), stop));
    } catch (const Error& error) {
        logLine(u"Classification failed: "_s + error.message());
        co_return {};
    }
}
} // namespace

ScreenshotOCRService& ScreenshotOCRService::shared()
{
    static auto* const service = new ScreenshotOCRService;
    return *service;
}

Task<ScreenshotContent> ScreenshotOCRService::read(QString path, std::stop_token stop)
{
    // This variable lives until the coroutine ends, so the turn covers loading the picture as well
    // as analysing it.
    const auto turn = co_await m_turns.turn();
    // The wait may have been long, so check for a stop before loading the picture.
    if (stop.stop_requested())
        co_return {};
    const QImage picture = co_await onWorker([path] { return QImage(path); });
    if (picture.isNull()) {
        logLine(u"OCR failed: the file isn't a picture"_s);
        co_return {};
    }
    Task<QStringList> labels = classifyImage(picture, stop);
    const QString text = co_await extractText(picture, stop);
    co_return ScreenshotContent{text, co_await labels};
}
