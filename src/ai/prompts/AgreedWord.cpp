/*
 * Asks a model to reply with a code word in certain cases, and recognizes that word in the reply.
 * Both functions take the words from one table, and callers should pass them the same list.
 */
#include "ai/prompts/AgreedWord.h"

#include "ai/ReasoningBlocks.h"
#include "base/EnumTable.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
struct Agreement
{
    QStringView word; ///< one that stands in no text
    QStringView when;
};

constexpr auto agreements = enumTable<AgreedWord, Agreement>({
    {AgreedWord::question,
     {u"QUORIN_QUESTION", u"asks something about the selected text, such as what it means, or wants it explained"}},
    {AgreedWord::order,
     {u"QUORIN_ORDER", u"orders you to find, send, delete or change something in the user's own mailbox, messages or "
                       "calendar, and not to write a text"}},
});
} // namespace

QString agreementOn(const QList<AgreedWord>& words)
{
    QStringList sentences;
    for (const AgreedWord word : words) {
        const auto& [name, when] = agreements[int(word)];
        sentences << u"But if the dictation %1, reply with only the word %2."_s.arg(when, name);
    }
    return sentences.join(u'\n');
}

std::optional<AgreedWord> agreedWordIn(const QString& reply, const QList<AgreedWord>& words)
{
    // Reasoning may mention a word without choosing it, so it's removed first.
    const QString answer = withoutReasoning(reply);
    const auto found = std::ranges::find_if(words, [&answer](AgreedWord word) {
        // "Quorin question", "QUORIN\_ORDER"
        const QString parts = agreements[int(word)].word.toString().replace(u'_', uR"([\W_]{0,2})"_s);
        // Up to two symbols, spaces or underscores may stand between the parts, so "QUORINORDER"
        // matches, too. If a reply contains several words, the first in `words` wins, not the
        // first in the reply.
        return answer.contains(QRegularExpression(parts, QRegularExpression::CaseInsensitiveOption));
    });
    return found == words.end() ? std::nullopt : std::optional(*found);
}
