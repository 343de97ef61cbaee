/*
 * Assembles the prompt texts that depend on the available providers, the settings, the clock and
 * the user's question. The texts are templates in the resources. They are all filled with the same
 * set of values, so the text for one provider can take into account which others are available.
 * The status messages work separately, from a table that is searched by provider and action.
 */
#include "actions/ActionPromptBuilder.h"

#include "actions/tools/ToolListing.h"
#include "base/text/TextTemplate.h"
#include "config/Settings.h"
#include "mcp/MCPServerManager.h"

#include <QDir>
#include <QLocale>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using enum ActionProviderType;

namespace {
struct Status
{
    ActionProviderType provider;
    ActionType action;
    const char* textId;
};

// For the calendar, send means creating an event. Pairs without a row, such as modifying an event,
// get the general message at the end of statusMessage.
constexpr Status statuses[] = {
    {email, ActionType::read, QT_TRID_NOOP("action.status.checkingEmail")},
    {email, ActionType::draft, QT_TRID_NOOP("action.status.draftingEmail")},
    {email, ActionType::send, QT_TRID_NOOP("action.status.sendingEmail")},
    {email, ActionType::remove, QT_TRID_NOOP("action.status.deletingEmail")},
    {email, ActionType::reply, QT_TRID_NOOP("action.status.sendingReply")},
    {messages, ActionType::reply, QT_TRID_NOOP("action.status.sendingReply")},
    {messages, ActionType::read, QT_TRID_NOOP("action.status.checkingMessages")},
    {messages, ActionType::send, QT_TRID_NOOP("action.status.sendingMessage")},
    {calendar, ActionType::read, QT_TRID_NOOP("action.status.checkingCalendar")},
    {calendar, ActionType::send, QT_TRID_NOOP("action.status.creatingEvent")},
    {calendar, ActionType::remove, QT_TRID_NOOP("action.status.deletingEvent")},
};

// The result is one to seven days ahead, never today. On a Thursday (4), the remainder is 6, which
// gives 1 day. On a Friday (5), it's 0, which gives 7.
QDate nextFriday()
{
    const QDate today = QDate::currentDate();
    return today.addDays(7 - (today.dayOfWeek() + 2) % 7);
}

QString promptPart(const QString& name, const QList<ActionProviderType>& providers, bool asksForReminder = false)
{
    return TextTemplate(u":/actions/prompt/%1.txt"_s.arg(name))
        .fill({{u"home"_s, QDir::homePath()},
               {u"friday"_s, nextFriday().toString(Qt::ISODate)},
               {u"calendar"_s, providers.contains(calendar)},
               {u"reminder"_s, asksForReminder && providers.contains(calendar)},
               {u"email"_s, providers.contains(email)},
               {u"messages"_s, providers.contains(messages)}});
}
} // namespace

QString ActionPromptBuilder::currentTime()
{
    // Don't include the UTC offset. The model would copy it into dates after the next change to or from daylight saving
    // time. From the time in UTC, it can work out what time it is in other places.
    const QDateTime now = QDateTime::currentDateTime();
    // The C locale keeps the weekday in English like the rest of the sentence, whatever the user's
    // language is. The seconds are a fixed 00.
    return u"The user's local date and time is %1, which is %2 UTC. Write dates as local time, without a time zone."_s
        .arg(QLocale::c().toString(now, u"yyyy-MM-dd'T'HH:mm':00' (dddd)"), now.toUTC().toString(u"HH:mm"_s));
}

QString ActionPromptBuilder::buildActionSystemPrompt(const QList<ActionProviderType>& availableProviders)
{
    const Settings& settings = Settings::shared();
    // Tools have their own setting, so a prompt can be built for them even if automation is turned
    // off.
    const bool offersTools = settings.mcpEnabled() && availableProviders.contains(mcp);
    if (availableProviders.isEmpty() || !(settings.automationEnabled() || offersTools))
        return {};

    QStringList lines{promptPart(u"head"_s, availableProviders)};
    // An empty line precedes each provider's part. If no tools are available, the mcp part is left
    // out and only its empty line remains.
    for (const ActionProviderType provider : availableProviders) {
        lines << QString();
        if (provider != mcp)
            lines << promptPart(rawValue(provider), availableProviders);
        else if (const QList<MCPAvailableTool> tools = MCPServerManager::shared().allAvailableTools(); !tools.isEmpty())
            lines << promptPart(rawValue(provider), availableProviders) << QString() << ToolListing::lines(tools);
    }
    lines << QString() << promptPart(u"tail"_s, availableProviders);
    return lines.join(u'\n');
}

// Nouns such as "timer" only count after an indefinite article or "another", with at most one word
// in between: "set a short timer" matches, but "delete my reminder" doesn't.
QString ActionPromptBuilder::example(const QList<ActionProviderType>& availableProviders, const QString& question)
{
    // "Delete my reminder" is about one that exists.
    static const QRegularExpression reminder(
        uR"((?:remind|wake) (?:me|us)|let me forget|\b(?:an?|another|eine) (?:\w+ )?(?:reminder|alarm|timer|erinnerung)|)"
        uR"(erinner(?!ung|ing)|weck|rappelle|recuérda|ricorda|lembr|przypomnij|напомни)"_s,
        QRegularExpression::CaseInsensitiveOption);
    return promptPart(u"example"_s, availableProviders, question.contains(reminder));
}

QString ActionPromptBuilder::statusMessage(const ActionRequest& request)
{
    // Handled before the table because this text includes the tool's name, or "tool" if the
    // parameters don't have one.
    if (request.provider == mcp && request.actionType == ActionType::mcpTool)
        return qtTrId("action.status.callingTool").arg(request.parameters.value(u"mcpToolName"_s, u"tool"_s));
    for (const Status& status : statuses) {
        if (status.provider == request.provider && status.action == request.actionType)
            return qtTrId(status.textId);
    }
    return qtTrId("action.status.processing");
}
