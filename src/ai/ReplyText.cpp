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

/// The words that models use when they talk about what they wrote, in the most common languages.
constexpr QStringView vocabulary =
    uR"((?(DEFINE))"
    uR"((?<here>\b(?:here(?:['’]s| is| are| you go)|below (?:is|are)|hier (?:ist|sind|is)|voici|aquí (?:está|tienes)|)"
    uR"(aqui está|ecco|oto|вот)\b))"
    uR"((?<edited>\b(?:clean|correct|rewr[io]t|revis|polish|translat|edited|improv|formatted|finished|shorte|condens|)"
    uR"(rephras|korrigiert|überarbeitet|bereinigt|übersetz|gekürzt|corrig|tradu[cz]|correg|corrett|vertal)\w*(?:-up)?))"
    uR"((?<text>\b(?:text|version|message|sentence|paragraph|e-?mail|letter|note|command|code|function|script|readme|)"
    uR"(reply|response|nachricht|fassung|satz|befehl|antwort|texte|phrase|commande|réponse|mensaje|texto|frase|respuesta|)"
    uR"(messaggio|testo|risposta|bericht|tekst|versión|versione|versão|versie|wersja|вариант|версия|текст)s?\b))"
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
    QStringView pattern;    ///< if the user's text contains what its group "own" matches, nothing is removed
    QStringView inUserText; ///< if the user's text contains this, the words may be theirs
    QStringView inRequest;  ///< if the user's request contains this, they asked for these words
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
    // "Here's a packing list for Berlin:"; not "Here's the guest list:", which may be for the reader
    {Part::introduction,
     uR"(^[*_]*(?:(?:\w+ )?(?<own>\w+)[!,.] )?(?&here) (?:an?|your|eine|une|una|uma)\b[^:\n]*list[ae]?\b[^:\n]*:[*_]*\s*\n)",
     u"(?&here)", u"(?&here)"},
    // "Here's a table of three fruits:" above a table, where it would fill a row of a spreadsheet
    {Part::introduction,
     uR"(^[*_]*(?:(?:\w+ )?(?<own>\w+)[!,.] )?(?&here)[^:\n]*\btab(?:l|el)\w*[^:\n]*:[*_]*\s*\n(?=\|))", u"(?&here)",
     u"(?&here)"},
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

/// If a reply has more lines and colons than the text it's based on, the model probably added something.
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

/// Whether everything after `text` can be removed, because `text` is the user's whole text in corrected form, or
/// useless anyway. One word may be missing, because the model may have replaced it. So may any words that the remark
/// lists as replaced: "beamer" → "projector". If more are missing, the rest of the text may come after the remark.
bool isCompleteText(const QString& text, const QString& remark, const WritingRequest& request)
{
    const QStringList words = wordsIn(text);
    const QStringList userWords = wordsIn(request.textToChange(), 4);
    const auto isMissing = [&](const QString& word) {
        return !containsSimilarWord(words, word) &&
               !remark.contains(QRegularExpression(uR"("%1"[^"\n]+")"_s.arg(word), options));
    };
    return std::ranges::count_if(userWords, isMissing) <= std::min<qsizetype>(userWords.size() / 4, 1) ||
           isUnusable(text, request);
}

QString withoutPart(Part part, const QString& text, const WritingRequest& request)
{
    // If the user's text begins with "Here is …:", in any language, its translation may, too.
    const QString& textToChange = request.textToChange();
    const bool mayBeUserText = part != Part::introduction || textToChange.trimmed().section(u'\n', 0, 0).contains(u':');
    if (mayBeUserText && countLinesAndColons(text) <= countLinesAndColons(textToChange))
        return text;
    for (const Addition& addition : additions) {
        const QRegularExpressionMatch found =
            addition.part == part ? expression(addition.pattern).match(text) : QRegularExpressionMatch();
        const QString typicalWord = found.captured(u"own"_s);
        if (found.hasMatch() && !textToChange.contains(found.captured().trimmed(), Qt::CaseInsensitive) &&
            (typicalWord.isEmpty() || !request.original.contains(typicalWord, Qt::CaseInsensitive)) &&
            !request.original.contains(expression(addition.inUserText)) &&
            !request.context.contains(expression(addition.inRequest)) &&
            (part != Part::changes || isCompleteText(text.first(found.capturedStart()), found.captured(), request)))
            return QString(text).remove(found.capturedStart(), found.capturedLength());
    }
    return text;
}

/// Cuts off whatever follows the user's last word, such as the name below a letter, because only the model can have
/// added it.
QString withoutTrailingAdditions(const QString& text, const WritingRequest& request)
{
    const QStringList words = wordsIn(request.original);
    if (request.isCode || !request.context.isEmpty() || words.size() < 5) // the user may have asked for a postscript
        return text;
    const QRegularExpression lastLine(
        uR"(\n[\s*_]*%1\W*?(?=\n\s*\n(?![\s\S]*\b%1\b)))"_s.arg(QRegularExpression::escape(words.last())), options);
    const QRegularExpressionMatch found = lastLine.match(text, std::min(request.original.size() / 2, text.size()));
    return found.hasMatch() ? text.first(found.capturedEnd()) : text;
}

/// Whether a corrected text has reached the end of the user's words.
bool isComplete(const QStringList& written, const QStringList& userWords)
{
    constexpr qsizetype comparedWords = 4;
    const QStringList lastUserWords = userWords.last(std::min(userWords.size(), comparedWords));
    const QStringList lastWrittenWords = written.last(std::min(written.size(), comparedWords));
    const auto wasWritten = [&](const QString& word) { return containsSimilarWord(lastWrittenWords, word); };
    return written.size() >= userWords.size() - userWords.size() / 10 &&
           containsSimilarWord(lastWrittenWords.last(1), userWords.last()) &&
           std::ranges::count_if(lastUserWords, wasWritten) * 4 >= lastUserWords.size() * 3;
}

/// Cuts off remarks after a corrected text. Correcting adds nothing, so any further words are the model's own.
QString withoutRemarks(const QString& text, const WritingRequest& request)
{
    static const QRegularExpression separator(uR"(\n\s*(?:-{3,}\s*)?)"_s);
    const QStringList userWords = wordsIn(request.original);
    if (!request.isCorrected || userWords.isEmpty())
        return text;
    for (const auto& found : separator.globalMatch(text, std::min(request.original.size() * 3 / 4, text.size()))) {
        const QStringList nextLineWords = wordsIn(text.sliced(found.capturedEnd()).section(u'\n', 0, 0), 4);
        if (countShared(nextLineWords, userWords) * 2 < nextLineWords.size() &&
            isComplete(wordsIn(text.first(found.capturedStart())), userWords))
            return text.first(found.capturedStart());
    }
    return text;
}

QString trimmed(const QString& text, bool isCode)
{
    return isCode ? withoutOuterBlankLines(text) : text.trimmed();
}

/// Returns `rest`, or the whole text if nothing would be left.
QString orWholeText(const QString& rest, const QString& text, const WritingRequest& request)
{
    const QString inner = trimmed(rest, request.isCode);
    return inner.isEmpty() ? text : inner;
}

/// Removes whatever separates the text from the model's own words.
QString withoutFrame(QString text, const WritingRequest& request)
{
    text = orWholeText(withoutFence(text, request), text, request);
    text = orWholeText(withoutTags(text, request), text, request);
    text = orWholeText(withoutEcho(text, request), text, request);
    text = orWholeText(withoutPart(Part::introduction, text, request), text, request);
    return orWholeText(withoutQuotes(text, request), text, request);
}

} // namespace

ReplyText textFromReply(const QString& reply, const WritingRequest& request)
{
    static const QRegularExpression emptyPages(uR"(\n(?:\h*+\n){20,}+)"_s); // from a model that got stuck
    QString text = withoutReasoning(reply, request.original + request.context)
                       .replace(u"\r\n"_s, u"\n"_s)
                       .replace(emptyPages, u"\n\n"_s);
    const auto removePart = [&](Part part) { text = orWholeText(withoutPart(part, text, request), text, request); };
    bool isFramed = false;
    constexpr int maxLayers = 20; // a reply could have thousands of nested fences
    int layer = 0;
    // The layers can be nested in any order: a quoted text after an introduction, or an introduction inside tags.
    for (QString before; before != text && layer < maxLayers; ++layer) {
        before = text;
        text = withoutFrame(text, request);
        isFramed = isFramed || text != trimmed(before, request.isCode);
        removePart(Part::subject);
        if (request.isDocument)
            continue;
        text = orWholeText(withoutTrailingAdditions(text, request), text, request);
        text = orWholeText(withoutRemarks(text, request), text, request);
        removePart(Part::placeholder);
        if (!request.isCode) // in code, these words may be a comment
            removePart(Part::changes);
        removePart(Part::remark);
        // People end their letters with the same words as models do. Only remove them if the model also added something
        // before the text.
        const QString withOffer = text;
        removePart(Part::offer);
        if (!isFramed && withoutFrame(text, request) == text)
            text = withOffer;
    }
    return {text, isUnusable(text, request)};
}
