#include "dictation/requests/RequestedAction.h"

#include "actions/ActionPromptBuilder.h"
#include "base/text/Courtesies.h"
#include "base/text/Words.h"
#include "dictation/requests/SpokenRequest.h"
#include "dictation/TargetContext.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// Where the words come from. The more likely they are to be a request, the more phrases are recognized.
enum class Origin {
    letter, ///< dictated in an email or messaging app, so the words may be for the reader
    draft,  ///< dictated where the user has begun a text, so it's probably the next sentence
    note,   ///< for a notes app, an editor, or a terminal, so it may be a note, code, or a command
    text,   ///< dictated anywhere else, so it may be a sentence of the text
    line,   ///< typed, so it's probably a request
};

struct Beginning
{
    Origin first; ///< the phrase is recognized for this origin and all later ones
    QStringView phrase;
};

constexpr Beginning beginnings[] = {
    {Origin::letter, u"(?:add|put|enter|create|schedule|book|move|cancel|delete|remove)\\b.*\\bmy "
                     "(?:calendar|schedule|agenda|inbox)"},
    {Origin::letter, u"delete (?:the|all|every|that|this)\\b.*\\b(?:newsletters?|MAIL (?:from|by|about))"},
    {Origin::letter, u"remind me (?:today|tonight|tomorrow|on|at|in|next|this|every)"},
    {Origin::letter, u"remind me (?:to|about|that)\\b.*\\b(?:at|in) NUMBER"},
    {Origin::letter, u"set (?:me )?(?:an?|another|the|my) (?:\\w+ )?(?:reminder|alarm|timer)"},
    {Origin::letter, u"(?:check|read|show(?: me)?|open) my (?:(?:new|latest|last|unread) )?"
                     "(?:calendar|schedule|agenda|MAIL(?=\\W*(?:please|now|again|for me)?\\W*$))"},
    {Origin::letter, u"what(?:['’]?s| is| do I have)(?: next)? (?:on|in) my (?:calendar|schedule|agenda|inbox)"},
    {Origin::draft, u"any(?: (?:new|unread|more|other))* (?:MAIL|appointments?|meetings?)(?=.*\\?|\\W*$)"},
    {Origin::draft, u"(?:do I have|have I got|did I get)(?: any(?:thing)?| an?)?(?: (?:new|unread|more|other))* "
                    "(?:MAIL|appointments?|meetings?)"},
    {Origin::draft, u"when(?:['’]?s| is) my (?:next )?(?:\\w+ )?(?:appointment|meeting|call)"},
    {Origin::draft, u"am I (?:free|busy|available) (?:on|at|DAY)"},
    {Origin::note, u"remind me (?:to|about|that)"},
    {Origin::note, u"(?:don['’]?t|do not) let me forget"},
    {Origin::note, u"wake me(?: up)? (?:at|in|tomorrow)"},
    {Origin::note, u"(?:give me|I need|I want) (?:an?|another) reminder"},
    {Origin::note, u"(?:erinner[ne]?|weck) mich|rappelle[sz]?[- ]moi|recuérdame|ricordami|lembr[ea][- ]me|herinner me|"
                   "przypomnij mi|напомни мне"},
    {Origin::text, u"schedule (?:an?|my|another)"},
    {Origin::text, u"(?:check|read|show(?: me)?|open) my (?:(?:new|latest|last|unread) )?MAIL"},
    {Origin::text, u"triage my MAIL"},
    {Origin::text, u"show me (?:the|all)\\b.*\\bMAIL (?:from|about)"},
    {Origin::line, u"reply to (?:the |my )?(?:\\w+ )?MAIL|RSVP|unsubscribe me|block (?:all )?MAIL from"},
    {Origin::line, u"(?:make|book|create|add|set up|arrange|plan|cancel|move|reschedule|postpone)(?: me)? "
                   "(?:an?|another|my)(?: [\\w'’-]+){0,2} (?:appointment|meeting|call|event|reminder)s?"
                   "(?= (?:with|for|on|at|about|in|from)\\b| DAY\\b|\\W*$)"},
};

/// "Cancel my dentist appointment", "Call Anna tomorrow at ten", "Put lunch with Tom on Friday at noon".
constexpr QStringView possibleNotes =
    u"(?:schedule|book|make|move|cancel|delete|remove|reschedule|postpone|add|put|plan|set up|arrange|send|e-?mail|"
    "reply|respond|answer|forward|block|archive|invite)\\b"
    ".*\\b(?:appointments?|meetings?|events?|calls?|reminders?|alarms?|newsletters?|MAIL)|"
    "(?:send|forward)\\b.*\\bto|e-?mail\\b.*(?:@|\\bthat)|(?:tell|ask|let)\\b.*\\bby MAIL|"
    "(?:schedule|book|block|move|cancel|reschedule|postpone|call|meet|(?:remind|nudge|ping|alert|notify|warn|tell) "
    "me|(?:add|put|enter)(?! that\\b))\\b.*"
    "\\b(?:DAY|(?:at|in) NUMBER|\\d+ ?[ap]\\.?m)";

QRegularExpression beginningWith(QStringView phrase)
{
    const QString pattern =
        phrase.toString()
            .replace(u"MAIL"_s, emailNames.toString())
            .replace(u"DAY"_s, u"(?:today|tonight|tomorrow|(?:mon|tues|wednes|thurs|fri|satur|sun)days?|"
                               "next (?:week|month)|noon|midnight)"_s)
            .replace(u"NUMBER"_s, u"(?:\\d+|an?|one|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|fifteen|"
                                  "twenty|thirty|half|quarter)"_s);
    return QRegularExpression(u"^(?:%1)\\b"_s.arg(pattern), options);
}

/// "Tell Bob that one o'clock is fine", "Let Anna know I'm late".
bool asksToTellSomeone(const QString& request)
{
    static const QRegularExpression message = beginningWith(u"(?:tell|ask|let(?=.*\\bknow\\b)) (?!(?:me|us)\\b)");
    return withoutCourtesies(request).contains(message);
}

Origin originOf(const Transcript& transcript)
{
    using enum ApplicationKind;
    if (transcript.purpose == Transcript::Purpose::request || addressesAssistant(transcript.text))
        return Origin::line;
    const ApplicationKind kind = kindOfTarget(transcript.target);
    if (isCorrespondence(transcript))
        return kind == mail || hasConversations(kind) ? Origin::letter : Origin::draft;
    if (kind == notes || kind == editor || kind == terminal)
        return Origin::note;
    return transcript.source == Transcript::Source::typed ? Origin::line : Origin::text;
}
} // namespace

bool asksForAction(const Transcript& transcript)
{
    using Purpose = Transcript::Purpose;
    static const QList<std::pair<Origin, QRegularExpression>> known = [] {
        QList<std::pair<Origin, QRegularExpression>> all;
        for (const auto& [first, phrase] : beginnings)
            all.emplaceBack(first, beginningWith(phrase));
        return all;
    }();
    static const QRegularExpression maybeNote = beginningWith(possibleNotes);
    // "Can you remind me to bring the cake?"
    static const QRegularExpression someoneElse(uR"(\b(?:you|yours?|we|ours?)\b)"_s, options);
    // "Remind me on Monday and I'll bring the drill."
    static const QRegularExpression newClause(uR"(\b(?:I|it|he|she|they|us|then)\b)"_s, options);
    static const QRegularExpression reader(uR"(\b(?:you|yours?)\b)"_s, options);
    static const QRegularExpression marks(u"[,;:]"_s);

    if (transcript.purpose == Purpose::action)
        return true;
    const Origin origin = originOf(transcript);
    // This has to be before the search for words such as "you," which the text of a reply may contain.
    if (origin > Origin::letter && ActionPromptBuilder::plainCommand(withoutCourtesies(transcript.text)))
        return true;
    const QString text = withoutCourtesies(transcript.text).remove(marks);
    const bool isForRecipient = origin <= Origin::draft ? transcript.text.contains(someoneElse) ||
                                                              transcript.firstSentence() != transcript.text.trimmed()
                                                        : origin != Origin::line && text.contains(reader);
    if (isForRecipient)
        return false;
    const auto asks = [&](const std::pair<Origin, QRegularExpression>& entry) {
        const QRegularExpressionMatch begun =
            entry.first <= origin ? entry.second.match(text) : QRegularExpressionMatch();
        return begun.hasMatch() && !(origin <= Origin::note && text.sliced(begun.capturedEnd()).contains(newClause));
    };
    // For a typed line, the model decides whether it should write the message or send it.
    const bool mayBeMessage = transcript.source == Transcript::Source::spoken && asksToTellSomeone(transcript.text);
    return std::ranges::any_of(known, asks) ||
           (transcript.purpose == Purpose::request && (mayBeMessage || text.contains(maybeNote)));
}

bool isAboutEmail(const QString& text)
{
    static const QRegularExpression email(uR"(\b(?:%1|newsletters?|forward|unsubscribe)\b|@)"_s.arg(emailNames),
                                          options);
    return text.contains(email) || asksToTellSomeone(text);
}
