/*
 * Lets a model answer with a keyword instead of a text, and finds that keyword again.
 * keywordInstructions() tells the model which keywords it may use, replyKeywordIn() recognizes
 * them in the finished reply, and withoutKeyword() removes them from a text to be inserted. While
 * an answer is still arriving, sizeWithoutKeyword() keeps a keyword from showing up. Models don't
 * copy keywords exactly, so expressionFor() allows for variations, and both replyKeywordIn() and
 * withoutKeyword() depend on it.
 */
#include "ai/prompts/ReplyKeyword.h"

#include "ai/ReasoningBlocks.h"
#include "base/EnumTable.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
struct KeywordRule
{
    QStringView spelling; ///< a word that doesn't occur in normal text
    // Completes the sentence "But if the dictation …" in keywordInstructions(), so it has to start
    // with a verb.
    QStringView condition;
};

constexpr auto keywordRules = enumTable<ReplyKeyword, KeywordRule>({
    {ReplyKeyword::question,
     {u"QUORIN_QUESTION", u"asks something about the selected text, such as what it means, or wants it explained"}},
    {ReplyKeyword::action,
     {u"QUORIN_ORDER", u"asks you what's in the user's own mailbox, messages, or calendar, or wants you to find, send, "
                       u"add, change, or delete something there or to remind them, and not to write a text"}},
    {ReplyKeyword::request,
     {u"QUORIN_REQUEST",
      u"wants you to do something other than write text, such as play music, suggest ideas, or sum up the page"}},
    {ReplyKeyword::text, {u"QUORIN_TEXT", u"is itself the text that should replace the selected text"}},
    {ReplyKeyword::change, {u"QUORIN_CHANGE", u"wants the selected text changed, such as made shorter or more polite"}},
});

// The expression has to carry its options inline, as in "(?i:", because withoutKeyword() only
// takes over its pattern.
QRegularExpression expressionFor(ReplyKeyword keyword)
{
    const QString name = keywordRules[int(keyword)].spelling.toString();
    // "QUORIN ORDER", "QUORIN\_ORDER"
    const QString parts = QString(name).replace(u'_', uR"([\W_]{0,2})"_s);
    if (keyword != ReplyKeyword::text) {
        // In lowercase, the keyword only counts if it has the underscore or is the whole reply. "Quorin orders them by
        // date" is an answer.
        const QString underscored = QString(name).replace(u'_', uR"(\\?_)"_s);
        // "**Quorin order**" counts, because only punctuation surrounds the keyword. In uppercase,
        // it counts anywhere in the reply.
        return QRegularExpression(uR"(\b%1\b|(?i:\b%2\b|^\W*%1\W*$))"_s.arg(parts, underscored));
    }
    // The pattern is strict, because the user may write about a "Quorin text" or QUORIN_SITE. Small models misspell the
    // keyword in the first line: "QOURIN_TEXT", "QUORIN_REPLY".
    return QRegularExpression(
        uR"((?<=^|^\W|^\W\W)Q[UO]{1,2}R[A-Z]?N_(?!QUESTION|ORDER|REQUEST|CHANGE)[A-Z]{3,}(?=\W*(?:\n|$))|)"
        uR"(%1|\bQuorin_Text\b)"_s.arg(parts));
}
} // namespace

QStringView spelling(ReplyKeyword keyword)
{
    return keywordRules[int(keyword)].spelling;
}

QString keywordInstructions(const QList<ReplyKeyword>& keywords)
{
    QStringList sentences;
    for (const ReplyKeyword keyword : keywords) {
        const auto& [name, condition] = keywordRules[int(keyword)];
        const QString reply =
            keyword == ReplyKeyword::text ? u"the word %1, followed by that text"_s : u"only the word %1"_s;
        sentences << u"But if the dictation %1, reply with %2."_s.arg(condition, reply.arg(name));
    }
    return sentences.join(u'\n');
}

// If the reply has several keywords, the order of the list decides, not their position in the
// reply. The reasoning is removed first, because a model may mention keywords there that it then
// decides against.
std::optional<ReplyKeyword> replyKeywordIn(const QString& reply, const QList<ReplyKeyword>& keywords)
{
    const QString answer = withoutReasoning(reply);
    const auto found =
        std::ranges::find_if(keywords, [&](ReplyKeyword keyword) { return answer.contains(expressionFor(keyword)); });
    return found == keywords.end() ? std::nullopt : std::optional(*found);
}

qsizetype sizeWithoutKeyword(QStringView answer)
{
    constexpr QStringView beginning = u"QUORIN_";
    if (const qsizetype keywordStart = answer.indexOf(beginning); keywordStart >= 0)
        return keywordStart;
    // Looks for the longest end of the answer that could grow into a keyword. For "Done. QUO", the
    // sizes 6, 5 and 4 don't fit, but 3 does, so 9 - 3 = 6 characters can be shown. For "Hello",
    // the size drops to 0 and all 5 can be shown.
    qsizetype partialSize = beginning.size() - 1;
    while (!answer.endsWith(beginning.first(partialSize)))
        --partialSize;
    return answer.size() - partialSize;
}

// Removes every match along with its formatting, and keeps any text before it. "**QUORIN_TEXT**"
// and an empty line before "Hi Anna" leave just "Hi Anna": the closing asterisks have to repeat
// the opening ones, and the line breaks belong to the match. The other keywords are removed, too,
// but only if they're spelled exactly.
QString withoutKeyword(QString reply)
{
    // "<QUORIN_TEXT>", "The word QUORIN_TEXT, followed by that text:"
    static const QRegularExpression keyword(
        uR"((?:^The word\h+)?(?:([*`"]{0,3})(?<word>%1|QUORIN_(?:QUESTION|ORDER|REQUEST|CHANGE))\1|[<\[(]/?(?&word)[>\])]))"
        uR"((?:,? followed by[^:\n]{0,20}:)?[:.,]?(?:\h*\n+|\h)?)"_s.arg(expressionFor(ReplyKeyword::text).pattern()));
    return reply.remove(keyword);
}
