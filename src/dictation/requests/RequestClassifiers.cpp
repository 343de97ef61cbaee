#include "dictation/requests/RequestClassifiers.h"

#include "ai/prompts/TextRequest.h"
#include "base/text/Courtesies.h"
#include "base/text/Text.h"
#include "base/text/Words.h"
#include "config/Settings.h"
#include "dictation/requests/RequestedAction.h"
#include "dictation/requests/SpokenRequest.h"
#include "dictation/requests/VoiceCommandKeywords.h"

#include <algorithm>
#include <QRegularExpression>
#include <span>

using namespace Qt::StringLiterals;

namespace {
/// Requests to write something, whose answer belongs in the active application.
constexpr QStringView writingWords[] = {
    u"write", u"make", u"generate", u"implement", u"build", u"draft", u"compose", u"insert", u"give me", u"type out",
};

/// In a typed line, these are a stronger sign than words like "add" or "create."
constexpr QStringView personalData[] = {
    u"my calendar", u"my schedule", u"my agenda", u"my appointments", u"my events",
    u"my inbox",    u"my mail",     u"my email",  u"my messages",
};

constexpr QStringView openQuestions[] = {
    u"what ", u"what's", u"whats",         u"why ",         u"why's",       u"how ",
    u"how's", u"hows",   u"when's",        u"where ",       u"where's",     u"who ",
    u"who's", u"whos",   u"tell me about", u"tell me what", u"tell me why", u"tell me how",
};

/// Sentences like "When you get home call me." also begin with these.
constexpr QStringView otherQuestions[] = {
    u"is ",       u"isn't",    u"isnt",     u"are ",    u"aren't", u"arent",    u"can ",    u"can't",
    u"cant",      u"could ",   u"couldn't", u"couldnt", u"would ", u"wouldn't", u"wouldnt", u"should ",
    u"shouldn't", u"shouldnt", u"when ",    u"which ",  u"do ",    u"does ",    u"don't",   u"dont",
    u"doesn't",   u"doesnt",   u"did ",     u"didn't",  u"didnt",  u"will ",    u"won't",   u"wont",
    u"have ",     u"has ",     u"haven't",  u"havent",  u"hasn't", u"hasnt",
};

constexpr QStringView proposals[] = {u"what about ", u"how about "};

bool containsAny(const Transcript& transcript, std::span<const QStringView> phrases)
{
    return std::ranges::any_of(phrases, [&](QStringView phrase) { return transcript.contains(phrase); });
}

bool startsWithAny(const Transcript& transcript, std::span<const QStringView> phrases)
{
    return std::ranges::any_of(phrases, [&](QStringView phrase) { return transcript.startsWith(phrase); });
}

bool asksForWriting(const Transcript& transcript)
{
    // These only count as whole words. Unlike "rewrite" or "rebuild," the words "address," "computer," and "Unicode"
    // don't ask for anything.
    static const QRegularExpression shortWords(
        uR"(\b(?:add(?:s|ed|ing)?|put(?:s|ting)?|(?:re)?creat(?:e[sd]?|ing)|(?:en|de)?code[sd]?)\b)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    return containsAny(transcript, writingWords) || transcript.text.contains(shortWords);
}

/// For example, "Is Friday still free in my calendar" in a typed line.
bool isTypedPersonalRequest(const Transcript& transcript)
{
    static const QRegularExpression address(uR"(\bmy e?-?mail (?:address|is)\b)"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    return transcript.source == Transcript::Source::typed && containsAny(transcript, personalData) &&
           !containsAny(transcript, writingWords) && !transcript.text.contains(address);
}

/// "Kannst du das kürzer machen?" may be a request to change the selected text, or a question about it. The model
/// decides.
bool isForModelToDecide(const Transcript& transcript)
{
    return transcript.source == Transcript::Source::typed && transcript.purpose == Transcript::Purpose::unknown &&
           !transcript.selection.isBlank();
}

/// "What I like is the balcony." The punctuation is from the speech recognizer, which also ends requests with a period.
bool isStatement(const Transcript& transcript)
{
    const QString first = transcript.firstSentence();
    return transcript.mayBeText() && (first.endsWith(u'.') || first.endsWith(u'!')) &&
           !transcript.startsWith(u"tell me ");
}

bool isPhrasedAsQuestion(const Transcript& transcript)
{
    // "What a lovely surprise!"
    static const QRegularExpression exclamation(uR"(^\s*what an? .*[.!]$)"_s,
                                                QRegularExpression::CaseInsensitiveOption);
    const QString first = transcript.firstSentence();
    if (isStatement(transcript) || first.contains(exclamation))
        return false;
    if (startsWithAny(transcript, openQuestions))
        return true;
    if (isForModelToDecide(transcript))
        return false;
    if (startsWithAny(transcript, otherQuestions))
        return true;
    // The speech recognizer often puts a question mark behind a few words or a whole email, so it only counts after a
    // single sentence of some length: "The meeting is at ten?"
    const QString text = transcript.text.trimmed();
    return endsInQuestionMark(text) && (!transcript.mayBeText() || (first == text && wordsIn(text).size() >= 4));
}

/// Typed questions like "How do I make lentil soup?" are questions even if they contain words like "make." But "Can you
/// make a list?" is a request, and so is the second sentence of "What is a limerick? Write one, please?"
bool isCompleteQuestion(const Transcript& transcript)
{
    // Questions in other languages may contain an English word that would be a request elsewhere: "Wie ist der Code?"
    static const QRegularExpression otherLanguages(
        uR"(^(?:wie|wo|was|wer|wann|warum|welche[rsmn]?|comment|où|quel(?:le)?s?|qui|quand|pourquoi|combien|)"
        uR"(cómo|dónde|qué|cuál|quién|cuándo|como|onde|qual|quando|quem|dove|cosa|chi|perché|)"
        uR"(hoe|waar|wat|wanneer|waarom|jak|gdzie|jaki|kiedy|как|где|какой|когда)\b)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression sentenceEnd(uR"([.!?]\s+)"_s);
    const Transcript request{.text = withoutCourtesies(transcript.text), .source = Transcript::Source::typed};
    const bool begins = startsWithAny(request, openQuestions) || startsWithAny(request, otherQuestions) ||
                        request.text.contains(otherLanguages);
    return transcript.source == Transcript::Source::typed && begins && !startsWithAny(request, proposals) &&
           endsInQuestionMark(transcript.text) && std::ranges::none_of(transcript.text.split(sentenceEnd), asksForText);
}

/// If nothing is selected, "Can you explain this?" is a question to a person.
bool isAboutSelection(const Transcript& transcript, VoiceCommand command)
{
    return VoiceCommandKeywords::isGiven(transcript, command) &&
           !(transcript.selection.isBlank() && isCorrespondence(transcript));
}
} // namespace

bool RequestClassifiers::isReadmeGenerationRequest(const Transcript& transcript)
{
    constexpr QStringView verbs[] = {u"generate", u"create", u"write", u"make"};
    constexpr QStringView readme[] = {u"readme", u"read me", u"a read"};
    const auto asksTo = [&](QStringView verb) { return asksFor(transcript, verb.toString()); };
    return !isCompleteQuestion(transcript) && (VoiceCommandKeywords::isGiven(transcript, VoiceCommand::readme) ||
                                               (std::ranges::any_of(verbs, asksTo) && containsAny(transcript, readme)));
}

bool RequestClassifiers::isCodeGenerationRequest(const Transcript& transcript)
{
    return VoiceCommandKeywords::isGiven(transcript, VoiceCommand::createApp) && !isCorrespondence(transcript) &&
           !isCompleteQuestion(transcript);
}

bool RequestClassifiers::isScriptRequest(const Transcript& transcript)
{
    return transcript.contains(u"script");
}

bool RequestClassifiers::isExplanationRequest(const Transcript& transcript)
{
    return transcript.purpose == Transcript::Purpose::question || isAboutSelection(transcript, VoiceCommand::explain);
}

bool RequestClassifiers::isImprovementRequest(const Transcript& transcript)
{
    return isAboutSelection(transcript, VoiceCommand::improve) && !isCompleteQuestion(transcript);
}

bool RequestClassifiers::isTriageRequest(const Transcript& transcript)
{
    const Settings& settings = Settings::shared();
    return settings.automationEnabled() && settings.automationEmailEnabled() && transcript.contains(u"triage") &&
           (transcript.contains(u"inbox") || transcript.contains(u"mail"));
}

bool RequestClassifiers::isAboutPersonalData(const Transcript& transcript)
{
    // "My last two e-mails"
    constexpr QStringView between = uR"(\W+(?:[\w’'-]+ ){0,2})";
    const auto isNamed = [&](QStringView thing) {
        const QString text = thing.toString().replace(u" "_s, between.toString()).replace(u"email"_s, u"e[- ]?mail"_s);
        return transcript.text.contains(
            QRegularExpression(uR"(\b)"_s + text, QRegularExpression::CaseInsensitiveOption |
                                                      QRegularExpression::UseUnicodePropertiesOption));
    };
    return Settings::shared().automationEnabled() && std::ranges::any_of(personalData, isNamed);
}

bool RequestClassifiers::isGeneralQuestion(const Transcript& transcript)
{
    const bool takesActions = Settings::shared().automationEnabled();
    const bool isKnown =
        transcript.source == Transcript::Source::typed && transcript.purpose == Transcript::Purpose::request;
    if (isKnown || (takesActions && (isTypedPersonalRequest(transcript) || asksForAction(transcript))))
        return true;
    // In a terminal, "How much space is left?" is answered with a command.
    const bool isForShell = transcript.isForTerminal() && transcript.purpose != Transcript::Purpose::request;
    if (isCompleteQuestion(transcript) && !isForShell)
        return true;
    if (asksForWriting(transcript) || isCorrespondence(transcript) || isForShell)
        return false;
    const bool isCall =
        addressesAssistant(transcript.text) && transcript.selection.isBlank() && !asksForText(transcript.text);
    return isCall || isPhrasedAsQuestion(transcript);
}
