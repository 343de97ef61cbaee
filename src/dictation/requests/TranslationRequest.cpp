#include "dictation/requests/TranslationRequest.h"

#include "base/text/Courtesies.h"
#include "dictation/requests/SpokenLanguages.h"
#include "dictation/requests/SpokenRequest.h"
#include "dictation/requests/VoiceCommandKeywords.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// Returns an empty string if the words only refer to something, such as "this," "it, please," or "the selected text."
/// If text is selected, "this recipe" also refers to it.
QString textToTranslate(QString text, const Transcript& transcript)
{
    static const QRegularExpression pointing(
        uR"(^\W*(?:this|it|that|(?:the|this|that|these|those|my|our) (?:\w+ )?(?:selection|text|e-?mail|mail|letter|)"
        uR"(message|reply|sentence|paragraph|passage|section|page|document|article|report|contract|offer)s?)?)"
        uR"((?:\W+from \w+)?\W*(?:please|thanks|thank you)?\W*$)"_s,
        options);
    static const QRegularExpression pointingToAnything(
        uR"(^\W*(?:the|this|that|these|those|my|our)(?: [\w-]+){1,2}\W*(?:please|thanks|thank you)?\W*$)"_s, options);
    static const QRegularExpression separator(uR"(^[\s:,.;!?…–—-]+)"_s);
    static const QRegularExpression setOff(uR"(^["“](.*?),?["”][.,]?$|^(.*),$)"_s);
    text = text.remove(separator).trimmed();
    // A speech recognizer separates quoted words from the rest of the request.
    if (transcript.source == Transcript::Source::spoken)
        text.replace(setOff, uR"(\1\2)"_s);
    const bool appliesToSelection = !transcript.selection.isBlank();
    const bool points = text.contains(pointing) || (appliesToSelection && text.contains(pointingToAnything));
    return points ? QString() : text;
}

/// The words between the request and the language. For "translate good morning from English to," that's "good morning."
QString betweenRequestAndLanguage(QString text, const Transcript& transcript)
{
    static const QRegularExpression request(uR"(^\s*(translate|say|convert)\b|\b(to|into|in)\W*$)"_s, options);
    static const QRegularExpression from(uR"(\bfrom\W+(?=(?:\w+ )?\w+\W*$))"_s, options);
    text.remove(request);
    if (const QRegularExpressionMatch origin = from.match(text); origin.hasMatch()) {
        const std::optional<SpokenLanguage> language = findSpokenLanguage(text.sliced(origin.capturedEnd()));
        if (language && language->start == 0)
            text.truncate(origin.capturedStart());
    }
    return textToTranslate(text, transcript);
}

/// Whether the words after the language belong to the request, and aren't the text to translate.
bool continuesRequest(const QString& text)
{
    static const QRegularExpression beginning(
        uR"(^ (?:by|for|before|until|and|so|because|if|when|as|today|tomorrow|then|or|but|with)\b)"_s, options);
    return text.contains(beginning);
}

/// A request is a complete sentence. "The contract has been translated to German" and "Translate it into French by
/// Monday" are for people.
std::optional<TranslationRequest> inSpeech(const Transcript& transcript)
{
    static const QRegularExpression unknownLanguage(uR"(\b(?:to|into) \w+\W*$)"_s, options);
    const QString request = withoutCourtesies(transcript.text);
    // "Can you translate this into French?"
    const bool isPolite = request != transcript.text;
    if (transcript.selection.isBlank() && isPolite && isCorrespondence(transcript))
        return std::nullopt;

    const QList<SpokenLanguage> languages = findSpokenLanguages(request);
    for (const SpokenLanguage& language : languages) {
        const QString before = betweenRequestAndLanguage(request.left(language.start), transcript);
        const QString behind = textToTranslate(request.sliced(language.end), transcript);
        const bool isTextAfterLanguage = before.isEmpty() && !continuesRequest(request.sliced(language.end));
        if (language.isAskedFor && (isTextAfterLanguage || behind.isEmpty()))
            return TranslationRequest{language.name, isTextAfterLanguage ? behind : before};
    }
    const bool namesNone = std::ranges::none_of(languages, &SpokenLanguage::isAskedFor);
    if (namesNone && (betweenRequestAndLanguage(request, transcript).isEmpty() || request.contains(unknownLanguage)))
        return TranslationRequest{};
    return std::nullopt;
}
} // namespace

std::optional<TranslationRequest> parseTranslationRequest(const Transcript& transcript)
{
    if (!VoiceCommandKeywords::isGiven(transcript, VoiceCommand::translate))
        return std::nullopt;
    if (transcript.mayBeText())
        return inSpeech(transcript);
    const QString request = withoutCourtesies(transcript.text);
    const std::optional<SpokenLanguage> language = findSpokenLanguage(request);
    if (!language)
        return TranslationRequest{};

    // "Translate to French good morning", "Translate good morning to French"
    QString text = textToTranslate(request.sliced(language->end), transcript);
    if (text.isEmpty())
        text = betweenRequestAndLanguage(request.left(language->start), transcript);
    // "Shorten this and translate it" and "... and ask whether she comes" ask for more than a translation of the
    // selected text.
    if (!transcript.selection.isBlank() &&
        (continuesRequest(request.sliced(language->end)) ||
         VoiceCommandKeywords::isGiven({.text = text, .source = transcript.source}, VoiceCommand::translate)))
        return std::nullopt;
    return TranslationRequest{language->name, text};
}
