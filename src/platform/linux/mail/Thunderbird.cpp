#include "platform/linux/mail/Thunderbird.h"

#include "base/Error.h"
#include "platform/linux/mail/ThunderbirdInbox.h"

#include <algorithm>
#include <QFileInfo>

using namespace Qt::StringLiterals;

QList<MailMessage> Thunderbird::list(const MailQuery& query, std::stop_token stop) const
{
    if (query.isOnlyNew) // it has taken in all that is there
        return {};
    if (!query.mailbox.isEmpty() && query.mailbox.compare(u"inbox", Qt::CaseInsensitive) != 0)
        throw Error(qtTrId("mail.thunderbirdInboxOnly"));

    QList<MailMessage> found;
    QStringList problems;
    for (const ThunderbirdProfile::Inbox& inbox : m_profile.inboxes) {
        try {
            QList<MailMessage> merged;
            std::ranges::merge(found, ThunderbirdInbox(inbox).list(query, stop), std::back_inserter(merged),
                               std::greater(), &MailMessage::received, &MailMessage::received);
            found = merged;
        } catch (const Error& error) { // one such account must not keep the others from the user
            problems << error.message();
        }
    }
    if (stop.stop_requested() || (found.isEmpty() && !problems.isEmpty()))
        throw Error(problems.value(0, qtTrId("mail.stopped")));
    if (found.size() > query.limit)
        found.resize(query.limit);
    for (const QString& problem : query.sender.isEmpty() && query.subject.isEmpty() ? problems : QStringList())
        found.prepend({.subject = problem.simplified(), .received = QDateTime::currentDateTimeUtc()});
    return found;
}

std::optional<MailMessage> Thunderbird::current(const MailMessage& message) const
{
    for (const ThunderbirdProfile::Inbox& inbox : m_profile.inboxes) {
        if (message.file == inbox.mbox)
            return ThunderbirdInbox(inbox).current(message);
    }
    return {};
}

QDateTime Thunderbird::lastDelivery() const
{
    QDateTime last;
    for (const ThunderbirdProfile::Inbox& inbox : m_profile.inboxes)
        last = std::max(last, QFileInfo(inbox.mbox).lastModified());
    return last;
}
