#include "dictation/requests/RequestClassifiers.h"

#include "ai/prompts/TextRequest.h"
#include "base/text/Courtesies.h"
#include "base/text/Text.h"
#include "base/text/Words.h"
#include "config/Settings.h"
#include "dictation/requests/PhraseSearch.h"
#include "dictation/requests/RequestedAction.h"
#include "dictation/requests/SpokenRequest.h"
#include "dictation/requests/VoiceCommandKeywords.h"
#include "dictation/TargetContext.h"

#include <algorithm>
#include <QRegularExpression>
#include <span>

using namespace Qt::StringLiterals;

namespace {
/// Requests to write something, whose answer belongs in the active application.
constexpr QStringView writingWords[] = {
    u"write", u"make", u"generate", u"implement", u"build", u"draft", u"compose", u"insert", u"give me", u"type out",
};

/// What people call their own email and appointments, after "my."
constexpr QStringView personalData = u"(?:calendar|schedule|agenda|appointments|events|inbox|e[- ]?mail|mail|messages)";

const QRegularExpression
    openQuestion(uR"(^(?:(?:what|why|how|where|who)(?:'?s| )|when's|tell me (?:about|what|why|how)))"_s);
/// Sentences like "When you get home call me." also begin with these words.
const QRegularExpression otherQuestion(
    uR"(^(?:(?:is|are|could|would|should|do|does|did|have|has)(?:n'?t| )|can(?:'?t| )|won'?t|(?:will|when|which) ))"_s);

bool containsAny(const Transcript& transcript, std::span<const QStringView> phrases)
{
    return std::ranges::any_of(phrases, [&](QStringView phrase) { return transcript.contains(phrase); });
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

/// For example, "Is Friday still free in my calendar" in a typed line. That's a stronger sign than words like "add" or
/// "create."
bool isTypedPersonalRequest(const Transcript& transcript)
{
    static const QRegularExpression mine(uR"(\bmy %1)"_s.arg(personalData), QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression address(uR"(\bmy e?-?mail (?:address|is)\b)"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    return transcript.source == Transcript::Source::typed && transcript.text.contains(mine) &&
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
    static const QRegularExpression tellMe(u"^tell me "_s);
    const QString first = transcript.firstSentence();
    return transcript.mayBeText() && (first.endsWith(u'.') || first.endsWith(u'!')) &&
           !PhraseSearch(transcript).matches(tellMe);
}

bool isPhrasedAsQuestion(const Transcript& transcript)
{
    // "What a lovely surprise!"
    static const QRegularExpression exclamation(uR"(^\s*what an? .*[.!]$)"_s,
                                                QRegularExpression::CaseInsensitiveOption);
    const QString first = transcript.firstSentence();
    if (isStatement(transcript) || first.contains(exclamation))
        return false;
    const PhraseSearch search(transcript);
    if (search.matches(openQuestion))
        return true;
    if (isForModelToDecide(transcript))
        return false;
    if (search.matches(otherQuestion))
        return true;
    // The speech recognizer often puts a question mark behind a few words or a whole email, so it only counts after a
    // single sentence of some length: "The meeting is at ten?"
    const QString text = transcript.text.trimmed();
    return endsInQuestionMark(text) && (!transcript.mayBeText() || (first == text && wordsIn(text).size() >= 4));
}

/// Whether a question is for the reader of an email or another text. It may replace a selected sentence, but not a
/// selected word: "What's another word for this?"
bool isForReader(const Transcript& transcript)
{
    static const QRegularExpression sentenceEnd(uR"([.!?…]\s*\z)"_s);
    return isCorrespondence(transcript) &&
           (transcript.selection.isBlank() || transcript.selection.text.contains(sentenceEnd));
}

/// "How do I make lentil soup?" is a question even if it contains a word like "make." But "Can you make a list?" is a
/// request, and so is the second sentence of "What is a limerick? Write one, please?" Typed questions often have no
/// question mark.
bool isCompleteQuestion(const Transcript& transcript)
{
    // Questions in other languages may contain an English word that would be a request elsewhere: "Wie ist der Code?"
    static const QRegularExpression otherLanguages(
        uR"(^(?:wie|wo|was|wer|wann|warum|welche[rsmn]?|comment|où|quel(?:le)?s?|qui|quand|pourquoi|combien|)"
        uR"(cómo|dónde|qué|cuál|quién|cuándo|como|onde|qual|quando|quem|dove|cosa|chi|perché|)"
        uR"(hoe|waar|wat|wanneer|waarom|jak|gdzie|jaki|kiedy|как|где|какой|когда)\b)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression sentenceEnd(uR"([.!?]\s+)"_s);
    static const QRegularExpression proposal(u"^(?:what|how) about "_s);
    Transcript question = transcript;
    question.text = withoutCourtesies(transcript.text);
    const PhraseSearch search(question);
    const bool isTyped = transcript.source == Transcript::Source::typed;
    const bool isOpen = search.matches(openQuestion);
    const bool begins = isOpen || search.matches(otherLanguages) || (isTyped && search.matches(otherQuestion));
    return begins && !search.matches(proposal) && (endsInQuestionMark(question.text) || (isTyped && isOpen)) &&
           std::ranges::none_of(question.text.split(sentenceEnd), asksForText) && !isStatement(question) &&
           !isForReader(transcript);
}

/// Whether the user is in the main window of an email program, where they can only write a few words to search for, and
/// has said more than that.
bool isTooLongToSearchFor(const Transcript& transcript)
{
    constexpr qsizetype longestSearch = 3;
    return transcript.target && transcript.target->kind == ApplicationKind::mail &&
           kindOfTarget(transcript.target) != ApplicationKind::mail && wordsIn(transcript.text).size() > longestSearch;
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
    static const QRegularExpression mine( // "My last two e-mails"
        uR"(\bmy\W+(?:[\w’'-]+ ){0,2}%1)"_s.arg(personalData),
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    return Settings::shared().automationEnabled() && transcript.text.contains(mine);
}

bool RequestClassifiers::isGeneralQuestion(const Transcript& transcript)
{
    const bool takesActions = Settings::shared().automationEnabled();
    const bool isKnown =
        transcript.source == Transcript::Source::typed && transcript.purpose == Transcript::Purpose::request;
    if (isKnown || isTooLongToSearchFor(transcript) ||
        (takesActions && (isTypedPersonalRequest(transcript) || asksForAction(transcript))))
        return true;
    const bool isCall = addressesAssistant(transcript.text);
    // In a terminal, "How much space is left?" is answered with a command.
    const bool isForShell = transcript.isForTerminal() && transcript.purpose != Transcript::Purpose::request && !isCall;
    if (isCompleteQuestion(transcript) && !isForShell)
        return true;
    if (asksForWriting(transcript) || isForReader(transcript) || isForShell)
        return false;
    return (isCall && transcript.selection.isBlank() && !asksForText(transcript.text)) ||
           isPhrasedAsQuestion(transcript);
}
