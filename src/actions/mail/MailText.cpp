#include "actions/mail/MailText.h"

#include "actions/ActionDate.h"
#include "base/text/Text.h"

using namespace Qt::StringLiterals;

namespace {
QString shortName(const MailAddress& person)
{
    return MailAddress{firstCharacters(withoutDirectionChanges(person.name), 80), person.address}.text();
}

QString subjectOf(const MailMessage& message)
{
    return firstCharacters(withoutDirectionChanges(message.subject), 200);
}
} // namespace

QString MailText::formatEmailList(const QList<MailMessage>& messages)
{
    if (messages.isEmpty())
        return qtTrId("action.email.noEmails");
    QStringList lines{u"**Your Recent Emails:**\n"_s};
    int number = 0;
    for (const MailMessage& message : messages)
        lines << u"**%1.** %2\n"_s.arg(QString::number(++number), entry(message));
    return lines.join(u'\n');
}

QString MailText::entry(const MailMessage& message)
{
    QStringList lines{subjectOf(message), u"   From: "_s + withoutDirectionChanges(message.sender.text()),
                      u"   Date: "_s + displayDate(message.received)};
    if (const QString preview = withoutDirectionChanges(firstCharacters(message.text, 500).simplified());
        !preview.isEmpty())
        lines << u"   Preview: "_s + preview;
    return lines.join(u'\n');
}

QString MailText::description(const MailMessage& message)
{
    return shortName(message.sender) + u'\n' + subjectOf(message);
}

QString MailText::deletionSummary(const QList<MailMessage>& messages, const QString& trash)
{
    constexpr qsizetype maxSubjects = 5; // otherwise, the window would be too large for a small screen
    if (messages.size() > maxSubjects)
        return summary(qtTrId("action.email.toDelete").arg(trash, QString::number(messages.size())), messages);
    QStringList lines;
    for (const MailMessage& message : messages)
        lines << description(message);
    return (lines << qtTrId("action.email.goesTo").arg(trash)).join(u'\n');
}

QString MailText::recipients(const MailMessage& message)
{
    QStringList people;
    for (const MailAddress& each : message.replyRecipients())
        people << shortName(each);
    return people.join(u", ") + u'\n' + subjectOf(message);
}

QString MailText::summary(const QString& heading, const QList<MailMessage>& messages)
{
    constexpr qsizetype maxSenders = 8;
    QMap<QString, int> counts;
    for (const MailMessage& message : messages)
        ++counts[firstCharacters(withoutDirectionChanges(message.sender.text()), 100)];
    QStringList lines{heading};
    for (const auto& [sender, count] : counts.asKeyValueRange()) {
        if (lines.size() > maxSenders)
            return (lines << u"…"_s).join(u'\n');
        lines << u"%1 × %2"_s.arg(QString::number(count), sender);
    }
    return lines.join(u'\n');
}

QString MailText::quotation(const MailMessage& message)
{
    return qtTrId("action.email.wrote").arg(displayDate(message.received), message.sender.text()) + u"\n\n"_s +
           shortened(message.text, 2000, u"...");
}
