/*
 * Recognizes a few plainly worded commands and turns them into an ActionRequest without asking a
 * model. plainCommand trims the text, gives up on questions, tries each listing in table order and
 * then the reply pattern; the first match wins. Listing patterns must cover the whole command, so
 * one unexpected word is enough to get no request. detectDirectIntent is the same search behind
 * the automation switch.
 */
#include "actions/ActionPromptBuilder.h"
#include "base/text/Words.h"
#include "config/Settings.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using enum ActionProviderType;

namespace {
// Compared with the lowercased first word, so entries must be lowercase. "Can you show my texts"
// therefore counts as a question and gets no request.
constexpr QStringView questionWords[] = {
    u"would", u"could", u"can",   u"is",     u"are",     u"was",      u"were",    u"do",      u"does",
    u"did",   u"will",  u"shall", u"should", u"how",     u"why",      u"what",    u"when",    u"where",
    u"who",   u"which", u"if",    u"has",    u"explain", u"describe", u"imagine", u"suppose",
};

// The position gives the value, so the order matters. The words are also joined into the count
// pattern.
const QStringList numberWords = u"one two three four five six seven eight nine ten"_s.split(u' ');

/// A request to list something. The pattern is everything that may follow "show me". With any other words, it's a
/// different request, which needs a model.
struct Listing
{
    ActionProviderType provider;
    QStringView parameter;
    qint64 defaultCount;
    // COUNT and MAIL are placeholders that requestFor replaces. COUNT brings a named group, so it
    // may occur at most once in a pattern.
    QStringView pattern;
};

// "the next week" fits the calendar pattern and gives the default of 7 days, but "next week"
// without "the" doesn't fit.
constexpr Listing listings[] = {
    {email, u"limit", 10, uR"((?: (?:all|the|of|my|last|latest|newest|most|recent|new|COUNT))* MAIL)"},
    // Don't accept "my text" or "my message": it may be what the user is writing.
    {messages, u"limit", 10,
     uR"((?: (?:all|the|of|my|last|latest|newest|most|recent|new|COUNT))* (?:i?messages|texts|text messages))"},
    {calendar, u"days", 7,
     uR"((?: (?:all|the|my|next|upcoming))* (?:calendar|schedule|agenda|(?:calendar )?events|appointments))"
     uR"((?:(?: for)?(?: the)?(?: next| coming)? COUNT days?|(?: for)? (?:this|the|the next) week)?)"},
};

QRegularExpressionMatch search(const QString& pattern, const QString& text)
{
    using Expression = QRegularExpression;
    return Expression(pattern, Expression::CaseInsensitiveOption | Expression::UseUnicodePropertiesOption).match(text);
}

bool isQuestion(const QString& text)
{
    // An apostrophe ends the word, so "What's" counts as "what". A text that starts with a digit
    // gives an empty word, which isn't in the list.
    const QString firstWord = search(uR"(^\p{L}*)"_s, text).captured().toLower();
    return text.contains(u'?') || std::ranges::count(questionWords, firstWord);
}

std::optional<qint64> numberOf(const QString& text)
{
    // "three" is at index 2 and gives 3. Digits that overflow 64 bits give nothing instead of a
    // wrong count.
    if (const qsizetype word = numberWords.indexOf(text.toLower()); word >= 0)
        return word + 1;
    bool fits = false;
    const qint64 number = text.toLongLong(&fits);
    return fits ? std::optional(number) : std::nullopt;
}

/// If only email is turned on, "my messages" means emails.
ActionProviderType intendedProvider(ActionProviderType provider, const QString& text)
{
    const Settings& settings = Settings::shared();
    const bool isOnlyEmailEnabled = settings.automationEmailEnabled() && !settings.automationMessagesEnabled();
    // The lookbehind skips "text messages", and "iMessages" doesn't fit because no word begins at
    // its "m".
    const bool isMail =
        provider == messages && isOnlyEmailEnabled && search(uR"((?<!text )\bmessages?\b)"_s, text).hasMatch();
    return isMail ? email : provider;
}

std::optional<ActionRequest> requestFor(const Listing& listing, const QString& command)
{
    const QString count = u"(?<count>[0-9]+|%1)"_s.arg(numberWords.join(u'|'));
    const QString wholePattern = uR"(\A(?:(?:please|hey|okay|ok|quorin)\b[,!]? *)*(?:check|read|show|list)(?: me)?)"
                                 uR"((?: what(?:['’]s| is) (?:in|on))?%1(?:,? (?:please|now|again))*[.!]*\z)"_s;
    const auto match =
        search(wholePattern.arg(
                   listing.pattern.toString().replace(u"COUNT"_s, count).replace(u"MAIL"_s, emailNames.toString())),
               command);
    // Empty if the command names no count, but also if nothing matched, so hasMatch decides below.
    // "Hey, show me my last five texts please!" gives "five", which becomes the limit "5".
    const QString countText = match.captured(u"count"_s);
    const std::optional<qint64> number = countText.isEmpty() ? listing.defaultCount : numberOf(countText);
    if (!match.hasMatch() || !number)
        return {};
    const ActionProviderType provider = intendedProvider(listing.provider, command);
    return ActionRequest{.provider = provider,
                         .actionType = ActionType::read,
                         .parameters = {{listing.parameter.toString(), QString::number(*number)}},
                         .reasoning = u"User asked to check "_s + rawValue(provider)};
}

/// "reply to email 2 saying yes". The number must come right after "email". If the user describes the person instead,
/// or only says "2", only the model knows which email is meant. "With the numbers" or "saying that I can't
/// come" describes what the model should write.
std::optional<ActionRequest> replyRequestIn(const QString& command)
{
    const auto reply =
        search(uR"(\A(?:please )?(?:reply|respond) to (?:the )?(?<kind>e-?mail|mail|message|text|chat))"
               uR"( ?(?:number|no\.)? ?#?(?<number>[0-9]+))"
               uR"((?::|,? (?:saying|with|say)(?:[:,]|\b(?! (?:that|an?|the|my|our|some)\b))|(?= ?["“”]))\s*)"_s,
               command);
    // capturedEnd is -1 without a match, so it's only used after the check. In "reply to email 2
    // saying yes", the match ends after "saying ", which leaves "yes".
    const QString text = reply.hasMatch() ? command.sliced(reply.capturedEnd()) : QString();
    if (text.isEmpty())
        return {};
    // Both alternatives capture into group 1, because of the (?| at the beginning. Quotation marks
    // are removed only if one pair encloses the whole text: "yes" or "no" keeps its marks.
    const auto quotedText = search(uR"-(\A(?|“([^“”]*)”|["“”]([^"“”]*)["“”])\z)-"_s, text);
    const QString kind = reply.captured(u"kind"_s);
    const ActionProviderType provider =
        kind.endsWith(u"mail"_s, Qt::CaseInsensitive) ? email : intendedProvider(messages, kind);
    return ActionRequest{
        .provider = provider,
        .actionType = ActionType::reply,
        .parameters = {{u"messageIndex"_s, reply.captured(u"number"_s)},
                       {provider == email ? u"body"_s : u"message"_s,
                        quotedText.hasMatch() ? quotedText.captured(1) : text}},
        .reasoning = u"User asked to reply to %1 #%2"_s.arg(displayName(provider), reply.captured(u"number"_s))};
}
} // namespace

std::optional<ActionRequest> ActionPromptBuilder::detectDirectIntent(const QString& text)
{
    return Settings::shared().automationEnabled() ? plainCommand(text) : std::nullopt;
}

std::optional<ActionRequest> ActionPromptBuilder::plainCommand(const QString& text)
{
    const QString command = text.trimmed();
    if (isQuestion(command))
        return {};
    for (const Listing& listing : listings) {
        if (const std::optional<ActionRequest> request = requestFor(listing, command))
            return request;
    }
    return replyRequestIn(command);
}
