#include "dictation/requests/TranslationRequest.h"

#include "dictation/requests/SpokenLanguages.h"
#include "dictation/requests/VoiceCommandKeywords.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// Empty when the words only point: "this", "it, please".
QString textToTranslate(QString words, Transcript::Source source)
{
    static const QRegularExpression pointing(
        uR"(^\W*(this|it|that|the selection|please)?(\W+from \w+)?\W*(please)?\W*$)"_s, options);
    static const QRegularExpression separator(uR"(^[\s:,.;!?…–—-]+)"_s);
    static const QRegularExpression setOff(uR"(^["“](.*?),?["”][.,]?$|^(.*),$)"_s);
    words = words.remove(separator).trimmed();
    // A recogniser sets what is quoted off from the order around it.
    if (source == Transcript::Source::spoken)
        words.replace(setOff, uR"(\1\2)"_s);
    return words.contains(pointing) ? QString() : words;
}
} // namespace

std::optional<TranslationRequest> parseTranslationRequest(const Transcript& transcript)
{
    if (!VoiceCommandKeywords::occurIn(transcript, VoiceCommand::translate))
        return std::nullopt;
    const std::optional<SpokenLanguage> language = findSpokenLanguage(transcript.text);
    if (!language)
        return TranslationRequest{};

    // "Translate to French good morning", "Translate good morning to French"
    static const QRegularExpression order(uR"(^\s*(translate|say|convert)\b|\b(to|into|in)\W*$)"_s, options);
    QString text = textToTranslate(transcript.text.mid(language->end), transcript.source);
    if (text.isEmpty())
        text = textToTranslate(transcript.text.left(language->start).remove(order), transcript.source);
    return TranslationRequest{language->name, text};
}
