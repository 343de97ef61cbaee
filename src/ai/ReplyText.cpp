#include "ai/ReplyText.h"

#include "ai/ReasoningBlocks.h"
#include "ai/ReplyFrame.h"
#include "ai/UnusableReply.h"
#include "base/text/Words.h"

#include <algorithm>
#include <QRegularExpression>
#include <QStringList>

using namespace Qt::StringLiterals;

namespace {

constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// The words that models use when they talk about what they wrote, in the languages they answer in most often.
constexpr QStringView vocabulary =
    uR"((?(DEFINE))"
    uR"((?<here>\b(?:here(?:['’]s| is| are| you go)|below (?:is|are)|hier (?:ist|sind|is)|voici|aquí (?:está|tienes)|)"
    uR"(aqui está|ecco)\b))"
    uR"((?<edited>\b(?:clean|correct|rewr[io]t|revis|polish|translat|edited|improv|formatted|finished|shorte|condens|)"
    uR"(rephras|korrigiert|überarbeitet|bereinigt|übersetz|gekürzt|corrig|tradu[cz]|correg|corrett|vertal)\w*(?:-up)?))"
    uR"((?<text>\b(?:text|version|message|sentence|paragraph|e-?mail|letter|note|command|code|function|script|readme|)"
    uR"(reply|response|nachricht|fassung|satz|befehl|antwort|texte|phrase|commande|réponse|mensaje|texto|frase|respuesta|)"
    uR"(messaggio|testo|risposta|bericht|tekst)s?\b))"
    uR"((?<note>\b(?:note|anmerkung|hinweis|remarque|nota)\b))"
    uR"((?<changes>\b(?:changes|corrections|explanation|änderungen|korrekturen|erklärung(?:en)?|erläuterung(?:en)?|)"
    uR"(modifications|explications?|cambios|correcciones|explicaci(?:ón|ones)|modifiche|correzioni|spiegazion[ei]|)"
    uR"(alterações|correções|wijzigingen|correcties)\b))"
    uR"((?<listing>\b(?:(?:auf)?list|expl[ai]|erklär|erläuter|spiega|elenc|[eé]num|changed|geändert|cambia|modifi)))"
    uR"((?<offer>\b(?:let me know|feel free|would you like|do you want|i hope|hope this|if you(?:['’]d| would)? )"
    uR"((?:like|want|need))\b))"
    uR"((?<subject>\b(?:subject|betreff|objet|asunto|oggetto|assunto|onderwerp)\b)))";

enum class Part { introduction, subject, placeholder, changes, remark, offer };

struct Addition
{
    Part part;
    QStringView pattern; ///< if the user's text contains what its group "own" matches, nothing is removed
    QStringView own;     ///< if the user's text contains this, the words may be theirs
    QStringView wanted;  ///< if the user's request contains this, they asked for these words
};

constexpr Addition additions[] = {
    // "Sure! Here's the cleaned-up message:", "Corrected version: …"; not "Hi Ann, here's the new version: …"
    {Part::introduction,
     uR"(^[*_]*(?:(?:\w+ )?(?<own>\w+)[!,.] )?)"
     uR"((?:(?&here)[^:\n]*(?&edited)[^:\n]*|(?&edited) (?&text)|translation)[*_]*:[*_]*)",
     u"(?&edited)", u"(?&here)"},
    // "Here's the message:" on a line of its own; not "Here are the notes of Monday:"
    {Part::introduction,
     uR"(^[*_]*(?:(?:\w+ )?(?<own>\w+)[!,.] )?(?&here))"
     uR"((?:(?: (?!(?:for|of|to|in|from) )[^\s:]+){0,5} (?:(?&text)(?<!s)|bullet(?:ed)? list)\b[^:\n]*)?:[*_]*\s*\n)",
     u"(?&here)", u"(?&here)"},
    // "**Professional Version**", "The French translation is:" on a line of its own, "**Short version:** …"
    {Part::introduction,
     uR"(^[*_#]*(?:the )?(?:\p{L}[\w-]* ){0,3}(?:(?&text)|translation)(?: to \w+)?)"
     uR"((?:(?: is)?(?:[*_]*:[*_]*|[*_]+)\h*\n|:[*_]{2}|[*_]{2}:| is:\h))",
     u"(?&text)|translation", u"(?&here)"},
    // The subject of an email doesn't belong in its body.
    {Part::subject, uR"(^[*_]*(?&subject)[*_]*:[^\n]*\n)", u"(?&subject)", u"(?&subject)"},
    // "[Your Name]"
    {Part::placeholder,
     uR"((?:\n\s*[*_]*\[[^\[\]\n]{0,30}\b(?:your|name|ihr|votre|nom|nombre|nome|naam)\b[^\[\]\n]{0,30}\][*_]*)+$)",
     uR"(\[)", uR"(\[)"},
    // "**Changes made:** …", "Explanation: …", "I changed "is" to "are"." after a corrected text
    {Part::changes,
     uR"(\n\s*(?:-{3,}\s*)?[(*_#]*(?:[^:\n]{0,30}(?&changes)[^:\n]{0,20}:|)"
     uR"((?:I(?:['’]ve| have)? (?:changed|corrected)|he (?:cambiado|corregido)|ho (?:cambiato|corretto)|)"
     uR"(j['’]ai (?:changé|corrigé)) ["“«])[\s\S]*$)",
     uR"((?&changes)|(?&listing)|\bcorrected\b)", u"(?&changes)|(?&listing)"},
    // "(Note: I only corrected the punctuation.)"
    {Part::remark,
     uR"(\n\s*\n(?:-{3,}\s*)?[(*_]*(?&note)[*_]*\h?:[^\n]*)"
     uR"((?:\b(?:I|ich|j['’]ai|he|ho)\b[^\n]*(?<own>(?&edited))|punctuation|grammar|spelling|capitali[sz]|\btone\b)[^\n]*$)",
     u"(?&note)", u"(?&note)"},
    // "Let me know if you'd like any changes!"
    {Part::offer,
     uR"(\n\s*\n(?:-{3,}\s*)?(?:please )?(?&offer)[^\n]*)"
     uR"(\b(?<own>chang|adjust|version|tweak|edit|revis|tone|shorter|longer|formal|else|further|help)[^\n]*$)",
     u"(?&offer)", u"(?&offer)"},
};

/// If a reply has more lines and colons than the text that it changes, the model probably added something.
qsizetype countLinesAndColons(const QString& text)
{
    const QStringList lines = text.split(u'\n');
    return text.count(u':') +
           std::ranges::count_if(lines, [](const QString& line) { return !line.trimmed().isEmpty(); });
}

/// Caches the compiled expressions, because a reply is searched again whenever something has been removed from it.
const QRegularExpression& expression(QStringView pattern)
{
    thread_local QHash<QStringView, QRegularExpression> known;
    const auto found = known.constFind(pattern);
    return found != known.cend()
               ? *found
               : *known.insert(pattern, QRegularExpression(vocabulary.toString() + pattern.toString(), options));
}

/// Whether `text`, which comes before the remark, is the user's whole text in corrected form, or is useless anyway. One
/// word may be missing, because the model may have replaced it. So may any words that the remark lists as replaced:
/// "beamer" → "projector". If more are missing, the rest of the text may come after the remark.
bool isCompleteText(const QString& text, const QString& remark, const WritingRequest& asked)
{
    const QStringList words = wordsIn(text);
    const QStringList own = wordsIn(asked.changed(), 4);
    const auto isMissing = [&](const QString& word) {
        return !containsSimilarWord(words, word) &&
               !remark.contains(QRegularExpression(uR"("%1"[^"\n]+")"_s.arg(word), options));
    };
    return std::ranges::count_if(own, isMissing) <= std::min<qsizetype>(own.size() / 4, 1) || isUnusable(text, asked);
}

QString without(Part part, const QString& text, const WritingRequest& asked)
{
    // If the user's text begins with "Here is …:", in any language, its translation may, too.
    const QString& changed = asked.changed();
    const bool mayBeUserText = part != Part::introduction || changed.trimmed().section(u'\n', 0, 0).contains(u':');
    if (mayBeUserText && countLinesAndColons(text) <= countLinesAndColons(changed))
        return text;
    for (const Addition& addition : additions) {
        const QRegularExpressionMatch found =
            addition.part == part ? expression(addition.pattern).match(text) : QRegularExpressionMatch();
        const QString own = found.captured(u"own"_s);
        if (found.hasMatch() && !changed.contains(found.captured().trimmed(), Qt::CaseInsensitive) &&
            (own.isEmpty() || !asked.original.contains(own, Qt::CaseInsensitive)) &&
            !asked.original.contains(expression(addition.own)) &&
            !asked.context.contains(expression(addition.wanted)) &&
            (part != Part::changes || isCompleteText(text.first(found.capturedStart()), found.captured(), asked)))
            return QString(text).remove(found.capturedStart(), found.capturedLength());
    }
    return text;
}

/// Cuts off whatever follows the user's last word, such as the name below a letter, because only the model can have
/// added it.
QString withoutTrailingAdditions(const QString& text, const WritingRequest& asked)
{
    const QStringList words = wordsIn(asked.original);
    if (asked.isCode || !asked.context.isEmpty() || words.size() < 5) // the user may have asked for a postscript
        return text;
    const QRegularExpression lastLine(
        uR"(\n[\s*_]*%1\W*?(?=\n\s*\n(?![\s\S]*\b%1\b)))"_s.arg(QRegularExpression::escape(words.last())), options);
    const QRegularExpressionMatch found = lastLine.match(text, std::min(asked.original.size() / 2, text.size()));
    return found.hasMatch() ? text.first(found.capturedEnd()) : text;
}

/// Whether a corrected text has reached the end of the user's words.
bool isComplete(const QStringList& written, const QStringList& own)
{
    constexpr qsizetype few = 4;
    const QStringList end = own.last(std::min(own.size(), few));
    const QStringList lastWrittenWords = written.last(std::min(written.size(), few));
    const auto wasWritten = [&](const QString& word) { return containsSimilarWord(lastWrittenWords, word); };
    return written.size() >= own.size() - own.size() / 10 &&
           containsSimilarWord(lastWrittenWords.last(1), own.last()) &&
           std::ranges::count_if(end, wasWritten) * 4 >= end.size() * 3;
}

/// Cuts off remarks after a corrected text. Correcting adds nothing, so
/// any further words are the model's own.
QString withoutRemarks(const QString& text, const WritingRequest& asked)
{
    static const QRegularExpression separator(uR"(\n\s*(?:-{3,}\s*)?)"_s);
    const QStringList own = wordsIn(asked.original);
    if (!asked.isCorrected || own.isEmpty())
        return text;
    for (const auto& found : separator.globalMatch(text, std::min(asked.original.size() * 3 / 4, text.size()))) {
        const QStringList next = wordsIn(text.sliced(found.capturedEnd()).section(u'\n', 0, 0), 4);
        if (countShared(next, own) * 2 < next.size() && isComplete(wordsIn(text.first(found.capturedStart())), own))
            return text.first(found.capturedStart());
    }
    return text;
}

QString trimmed(const QString& text, bool isCode)
{
    return isCode ? withoutOuterBlankLines(text) : text.trimmed();
}

/// Returns `rest`, or the whole text if nothing would be left.
QString orWholeText(const QString& rest, const QString& text, const WritingRequest& asked)
{
    const QString inner = trimmed(rest, asked.isCode);
    return inner.isEmpty() ? text : inner;
}

/// Removes whatever separates the text from the model's own words.
QString withoutFrame(QString text, const WritingRequest& asked)
{
    text = orWholeText(withoutFence(text, asked), text, asked);
    text = orWholeText(withoutTags(text, asked), text, asked);
    text = orWholeText(withoutEcho(text, asked), text, asked);
    text = orWholeText(without(Part::introduction, text, asked), text, asked);
    return orWholeText(withoutQuotes(text, asked), text, asked);
}

} // namespace

ReplyText textFromReply(const QString& reply, const WritingRequest& asked)
{
    static const QRegularExpression emptyPages(uR"(\n(?:\h*+\n){20,}+)"_s); // from a model that got stuck
    QString text = withoutReasoning(reply, asked.original + asked.context)
                       .replace(u"\r\n"_s, u"\n"_s)
                       .replace(emptyPages, u"\n\n"_s);
    const auto removePart = [&](Part part) { text = orWholeText(without(part, text, asked), text, asked); };
    bool isFramed = false;
    constexpr int maxLayers = 20; // a reply could have thousands of nested fences
    int layer = 0;
    // The layers can be nested in any order: a quoted text after an introduction, or an introduction inside tags.
    for (QString before; before != text && layer < maxLayers; ++layer) {
        before = text;
        text = withoutFrame(text, asked);
        isFramed = isFramed || text != trimmed(before, asked.isCode);
        removePart(Part::subject);
        if (asked.isDocument)
            continue;
        text = orWholeText(withoutTrailingAdditions(text, asked), text, asked);
        text = orWholeText(withoutRemarks(text, asked), text, asked);
        removePart(Part::placeholder);
        if (!asked.isCode) // in code, these words may be a comment
            removePart(Part::changes);
        removePart(Part::remark);
        // People end their letters with the same words as models do. Only remove them if the model also added something
        // before the text.
        const QString withOffer = text;
        removePart(Part::offer);
        if (!isFramed && withoutFrame(text, asked) == text)
            text = withOffer;
    }
    return {text, isUnusable(text, asked)};
}
