#include "clipboard/ClipboardAISearch.h"

#include "ai/models/OwnComputers.h"
#include "ai/ReplyJson.h"
#include "ai/secrets/SecretSearch.h"
#include "base/Log.h"
#include "base/text/Text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype rankedCount = 20;
constexpr qsizetype snippetLength = 200;

/// Whether the text is a single word that mixes letters and other characters, as most passwords do. There's no other
/// way to recognize passwords that were copied in a browser.
bool mayBePassword(const QString& text)
{
    static const QRegularExpression mixedWord(uR"(^\s*(?=\S*\pL)(?=\S*[^\s\pL])\S+\s*$)"_s);
    return text.contains(mixedWord);
}

/// Hides the text of entries that contain a secret. Asking the user about it at every pause in typing would be a
/// nuisance.
Task<QList<ClipboardItem>> withoutSecrets(QList<ClipboardItem> items)
{
    for (ClipboardItem& item : items) {
        // Looks beyond the snippet, because that may end in the middle of a secret.
        const QString text = firstCharacters(item.content, 10 * snippetLength);
        if (mayBePassword(item.content) || mayHaveSecret(text) || !(co_await secretsIn(text)).isEmpty())
            item.content.clear();
    }
    co_return items;
}

QString promptFor(const QString& query, const QList<ClipboardItem>& items)
{
    QStringList lines;
    for (const ClipboardItem& item : items) {
        const QString source = item.sourceAppName.isEmpty() ? u"unknown"_s : item.sourceAppName;
        const QString snippet = firstCharacters(item.content, snippetLength).replace(u'\n', u' ').trimmed();
        lines.append(u"%1: [%2] (%3) %4"_s.arg(QString::number(lines.size()), name(item.contentType), source, snippet));
    }
    return u"Rank these clipboard items by relevance to the search query. Return ONLY a JSON array of indices "
           "(integers) ordered by relevance, most relevant first. Include all indices.\n\n"
           "Query: %1\n\nItems:\n%2\n\nReturn only the JSON array, e.g. [3, 0, 7, 1, ...]"_s.arg(query,
                                                                                                 lines.join(u'\n'));
}

/// The numbers in the reply's array, up to `maxIndex` and without duplicates.
QList<qsizetype> parseIndices(const QString& reply, qsizetype maxIndex)
{
    QList<qsizetype> indices;
    for (const QJsonValue value : arrayIn(reply).value_or(QJsonArray())) {
        const qint64 index = value.toInteger(-1);
        if (index >= 0 && index <= maxIndex && !indices.contains(index))
            indices.append(index);
    }
    return indices;
}
} // namespace

Task<QList<ClipboardItem>> ClipboardAISearch::search(QString query, QList<ClipboardItem> candidates,
                                                     std::shared_ptr<AIService> aiService, std::stop_token stop)
{
    if (candidates.size() < 2)
        co_return candidates;
    const QList<ClipboardItem> firstItems = candidates.mid(0, rankedCount);
    const bool staysLocal = OwnComputers::isOwnModel(*aiService);
    const QList<ClipboardItem> sentItems = staysLocal ? firstItems : co_await withoutSecrets(firstItems);
    const int maxAnswerLength = 60 + 6 * int(firstItems.size()); // the numbers, and perhaps a sentence around them
    QString reply;
    try {
        reply = co_await aiService->formatText(
            promptFor(query, sentItems),
            {.appName = u"Quorin"_s, .appType = TextFormat::rawPrompt, .maxAnswerLength = maxAnswerLength}, stop);
    } catch (const Error& error) {
        if (!stop.stop_requested())
            logLine(u"[Quorin] AI clipboard search failed: %1"_s.arg(kindForLog(error)));
    }

    const QList<qsizetype> indices = parseIndices(reply, firstItems.size() - 1);
    if (indices.isEmpty())
        co_return candidates;
    QList<ClipboardItem> ranked;
    for (const qsizetype index : indices)
        ranked.append(firstItems[index]);
    for (qsizetype index = 0; index < firstItems.size(); ++index) {
        if (!indices.contains(index))
            ranked.append(firstItems[index]);
    }
    co_return ranked;
}
