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
    connect(&m_next, &QTimer::timeout, this, [this] { start(apply(), "applying the mail rules"); });
    connect(m_mail.get(), &Mail::newMailChanged, this, &MailRules::schedule);
    schedule();
}

/// Waits a moment, so that many emails that arrive at once are handled together.
void MailRules::schedule()
{
    constexpr auto shortDelay = 100ms;
    if (m_isEnforced && m_next.intervalAsDuration() != shortDelay)
        m_next.start(shortDelay);
}

void MailRules::add(const MailRule& rule)
{
    QJsonArray rules;
    for (const QJsonValue& other : stored()) {
        if (other != rule.toJson())
            rules.append(other);
    }
    rules.append(rule.toJson());
    writeFile(m_path, Json::pretty(rules), ownerOnly);
    schedule();
}

QJsonArray MailRules::stored() const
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

QList<MailRule> MailRules::usable() const
{
    QList<MailRule> rules;
    const QJsonArray all = stored();
    for (qsizetype index = 0; index < all.size(); ++index) {
        try {
            rules << MailRule::fromJson(all[index].toObject());
        } catch (const Error&) {
            logLine(u"Skipped incomplete rule %1"_s.arg(index + 1));
        }
    }
    return rules;
}

Task<> MailRules::apply()
{
    if (m_isApplying)
        co_return;      // the timer will call this again
    m_next.start(1min); // for changes that aren't noticed otherwise: an edited file, or a new inbox
    m_mail->watch();
    const QList<MailRule> rules = usable();
    if (std::exchange(m_applied, rules) != rules)
        m_judged.clear();
    if (rules.isEmpty())
        co_return;

    const QPointer<MailRules> self(this);
    m_isApplying = true;
    const auto end = qScopeGuard([self] {
        if (self)
            self->m_isApplying = false;
    });
    const QList<MailMessage> waiting = co_await m_mail->list({.isOnlyNew = true, .skippedIds = m_judged}, {});
    for (const MailMessage& message : waiting) {
        if (!self)
            co_return;
        try {
            co_await applyTo(message, rules, m_mail);
            if (self)
                m_judged << message.id;
        } catch (const Error&) {
            logLine(u"A rule couldn't mark or move an email, and will try again later"_s);
        }
    }
}
