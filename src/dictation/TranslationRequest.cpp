/*
 * Recognizes a spoken wish to translate, and separates the language from the words to translate.
 * These may stand on either side of the language, so both sides go through the same cleaning.
 */
#include "dictation/TranslationRequest.h"

#include "dictation/SpokenLanguages.h"
#include "dictation/VoiceCommandKeywords.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Without the words that only ask or point: "this", "to", "please".
QString spokenText(QString text)
{
    static const QRegularExpression request(uR"(^\s*(translate|say|convert)\b|\b(to|into|in)\s*$)"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    // Every part is optional, so text that is already empty matches too.
    static const QRegularExpression pointing(
        uR"(^\W*(this|it|that|the selection|please)?( from \w+)?\W*(please)?\W*$)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression separator(uR"(^[\s:,.;–—-]+)"_s);
    // The verb has to go first: "Translate: hello" becomes ": hello", and only then is the colon
    // at the start.
    text = text.remove(request).remove(separator).trimmed();
    return text.contains(pointing) ? QString() : text;
}
} // namespace

std::optional<TranslationRequest> parseTranslationRequest(const QString& transcript)
{
    if (!VoiceCommandKeywords::occurIn(transcript, VoiceCommand::translate))
        return std::nullopt;
    const std::optional<SpokenLanguage> language = findSpokenLanguage(transcript);
    // An empty request, unlike no request, tells the caller that only the language is unknown.
    if (!language)
        return TranslationRequest{};

    // "Translate to French good morning", "Translate good morning to French"
    const QString behind = spokenText(transcript.mid(language->end));
    return TranslationRequest{language->name, behind.isEmpty() ? spokenText(transcript.left(language->start)) : behind};
}
