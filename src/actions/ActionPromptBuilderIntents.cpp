#include "actions/ActionPromptBuilder.h"
#include "config/Settings.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using enum ActionProviderType;

namespace {
constexpr QStringView questionWords[] = {
    u"would", u"could", u"can",   u"is",     u"are",     u"was",      u"were",    u"do",      u"does",
    u"did",   u"will",  u"shall", u"should", u"how",     u"why",      u"what",    u"when",    u"where",
    u"who",   u"which", u"if",    u"has",    u"explain", u"describe", u"imagine", u"suppose",
};

constexpr std::pair<QStringView, int> numberWords[] = {{u"one", 1},  {u"two", 2},  {u"three", 3},  {u"four", 4},
                                                       {u"five", 5}, {u"ten", 10}, {u"twenty", 20}};

QRegularExpressionMatch search(const QString& pattern, const QString& text, qsizetype from = 0)
{
    using Expression = QRegularExpression;
    return Expression(pattern, Expression::CaseInsensitiveOption | Expression::UseUnicodePropertiesOption)
        .match(text, from);
}

bool containsAny(const QString& text, std::initializer_list<QStringView> words)
{
    return std::ranges::any_of(words, [&](QStringView word) { return text.contains(word, Qt::CaseInsensitive); });
}

bool isQuestion(const QString& text)
{
    const QString firstWord = search(uR"(^\p{L}*)"_s, text).captured().toLower();
    return text.contains(u'?') || std::ranges::count(questionWords, firstWord);
}

std::optional<qint64> extractNumber(const QString& text)
{
    if (const auto digits = search(uR"(\b[0-9]+\b)"_s, text); digits.hasMatch()) {
        bool fits = false;
        const qint64 number = digits.captured().toLongLong(&fits);
        return fits ? std::optional(number) : std::nullopt;
    }
    for (const auto& [word, number] : numberWords) {
        if (search(uR"(\b%1\b)"_s.arg(word), text).hasMatch())
            return number;
    }
    return {};
}

ActionRequest read(ActionProviderType provider, const QString& key, qint64 count)
{
    return {.provider = provider,
            .actionType = ActionType::read,
            .parameters = {{key, QString::number(count)}},
            .reasoning = u"User asked to check "_s + rawValue(provider)};
}

/// "reply to email 2 saying yes": the order says whom, and nothing in the text may change that.
struct Reply
{
    QString order;
    QString text;
};

std::optional<Reply> replyIn(const QString& command)
{
    const auto verb = search(u"reply to|respond to"_s, command);
    if (!verb.hasMatch())
        return {};
    const auto lead = search(uR"(\b(?:saying|with|say)[:,]?\s+|(?=["“”]))"_s, command, verb.capturedEnd());
    if (!lead.hasMatch())
        return {};
    const QString text = command.sliced(lead.capturedEnd());
    const auto enclosed = search(uR"-(\A(?|“([^“”]*)”|["“”]([^"“”]*)["“”])\z)-"_s, text);
    return Reply{command.first(lead.capturedStart()), enclosed.hasMatch() ? enclosed.captured(1) : text};
}

std::optional<ActionRequest> requestFor(const Reply& reply)
{
    QString number = search(uR"((?:number|chat|#|message)\s*([0-9]+))"_s, reply.order).captured(1);
    if (number.isEmpty())
        number = search(uR"(\b[0-9]+\b)"_s, reply.order).captured();
    if (number.isEmpty() || reply.text.trimmed().isEmpty())
        return {};
    const ActionProviderType provider = containsAny(reply.order, {u"mail"}) ? email : messages;
    return ActionRequest{
        .provider = provider,
        .actionType = ActionType::reply,
        .parameters = {{u"messageIndex"_s, number}, {provider == email ? u"body"_s : u"message"_s, reply.text}},
        .reasoning = u"User asked to reply to %1 #%2"_s.arg(displayName(provider), number)};
}
} // namespace

std::optional<ActionRequest> ActionPromptBuilder::detectDirectIntent(const QString& text)
{
    const QString command = text.trimmed();
    if (!Settings::shared().automationEnabled() || isQuestion(command))
        return {};
    // First, because the text of a reply may hold any of the words below. One without a number is the model's.
    if (const std::optional<Reply> reply = replyIn(command))
        return requestFor(*reply);

    const bool asksToSee = containsAny(command, {u"check", u"read", u"show"});
    if (asksToSee && containsAny(command, {u"mail", u"inbox"}))
        return read(email, u"limit"_s, extractNumber(command).value_or(10));

    const bool isShort = command.split(u' ', Qt::SkipEmptyParts).size() < 7;
    if (asksToSee && containsAny(command, {u"message", u"text"}) &&
        (isShort || containsAny(command, {u"my message", u"my text", u"my imessage"})))
        return read(messages, u"limit"_s, extractNumber(command).value_or(10));

    if ((asksToSee || containsAny(command, {u"what"})) &&
        containsAny(command, {u"calendar", u"schedule", u"events", u"appointments"}))
        return read(calendar, u"days"_s, extractNumber(command).value_or(7));
    return {};
}
