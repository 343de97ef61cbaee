#pragma once

#include "platform/linux/mail/ThunderbirdProfile.h"
#include "platform/Mail.h"

/// The blocking side of `Mail` for an inbox of Thunderbird's, whose files are only ever read. The mbox holds each mail
/// whole, and each deleted one, too; which ones there are, only its index tells.
class ThunderbirdInbox
{
public:
    explicit ThunderbirdInbox(ThunderbirdProfile::Inbox inbox) : m_inbox(std::move(inbox)) {}

    QList<MailMessage> list(const MailQuery& query, std::stop_token stop) const;
    std::optional<MailMessage> current(const MailMessage& message) const;

private:
    ThunderbirdProfile::Inbox m_inbox;
};
