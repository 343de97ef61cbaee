#include "actions/mail/MailRules.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"

#include <QJsonArray>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
/// Applies all matching rules that mark the email. If several would move it, the newest one wins.
Task<> applyTo(MailMessage message, QList<MailRule> rules, std::shared_ptr<Mail> mail)
{
    using enum MailRule::Action;
    std::optional<QString> destination;
    for (const MailRule& rule : rules) {
        if (!message.sender.isReferredToBy(rule.sender))
            continue;
        if (rule.action == flag || rule.action == markRead)
            co_await mail->mark(message, rule.action == flag ? Mail::Mark::flagged : Mail::Mark::read);
        else
            destination = rule.mailbox();
    }
    if (destination)
        co_await mail->move(message, *destination);
}
} // namespace

void MailRules::enforce()
{
    m_isEnforced = true;
    connect(&m_applyTimer, &QTimer::timeout, this, [this] { start(apply(), "applying the mail rules"); });
    connect(m_mail.get(), &Mail::newMailChanged, this, &MailRules::applySoon);
    applySoon();
}

/// Waits a moment, so that many emails that arrive at once are handled together.
void MailRules::applySoon()
{
    constexpr auto shortDelay = 100ms;
    if (m_isEnforced && m_applyTimer.intervalAsDuration() != shortDelay)
        m_applyTimer.start(shortDelay);
}

void MailRules::add(const MailRule& rule)
{
    QJsonArray rules;
    for (const QJsonValue& other : storedRules()) {
        if (other != rule.toJson())
            rules.append(other);
    }
    rules.append(rule.toJson());
    writeFile(m_path, Json::pretty(rules), ownerOnly);
    applySoon();
}

QJsonArray MailRules::storedRules() const
{
    const QByteArray text = readFileIfPresent(m_path).value_or(QByteArray());
    if (text.trimmed().isEmpty())
        return {};
    try {
        if (const QJsonValue rules = Json::parse(text); rules.isArray())
            return rules.toArray();
    } catch (const JsonError&) { // the error is reported below
    }
    throw Error(qtTrId("action.email.rulesUnreadable").arg(m_path));
}

QList<MailRule> MailRules::validRules() const
{
    QList<MailRule> rules;
    const QJsonArray allRules = storedRules();
    for (qsizetype index = 0; index < allRules.size(); ++index) {
        try {
            rules << MailRule::fromJson(allRules[index].toObject());
        } catch (const Error&) {
            logLine(u"Skipped incomplete rule %1"_s.arg(index + 1));
        }
    }
    return rules;
}

Task<> MailRules::apply()
{
    if (m_isApplying)
        co_return;            // the timer will call this again
    m_applyTimer.start(1min); // for changes that aren't noticed otherwise: an edited file, or a new inbox
    m_mail->watch();
    const QList<MailRule> rules = validRules();
    if (std::exchange(m_appliedRules, rules) != rules)
        m_handledMails.clear();
    if (rules.isEmpty())
        co_return;

    const QPointer<MailRules> self(this);
    m_isApplying = true;
    const auto resetIsApplying = qScopeGuard([self] {
        if (self)
            self->m_isApplying = false;
    });
    const QList<MailMessage> newMails = co_await m_mail->list({.isOnlyNew = true, .skippedIds = m_handledMails}, {});
    for (const MailMessage& message : newMails) {
        if (!self)
            co_return;
        try {
            co_await applyTo(message, rules, m_mail);
            if (self)
                m_handledMails << message.id;
        } catch (const Error&) {
            logLine(u"A rule couldn't mark or move an email, and will try again later"_s);
        }
    }
}
