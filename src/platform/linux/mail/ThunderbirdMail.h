#pragma once

#include "platform/linux/mail/ThunderbirdProfile.h"
#include "platform/Mail.h"

/// The blocking side of `Mail` for the inboxes of Thunderbird, whose files are only ever read. An mbox holds each mail
/// whole, and each deleted one, too; which ones there are, only the index beside it tells.
namespace ThunderbirdMail {
/// All inboxes in one list.
QList<MailMessage> list(const ThunderbirdProfile& profile, const MailQuery& query, std::stop_token stop);

/// Whether a mail was listed here, and not from a Maildir.
bool holds(const MailMessage& message);
std::optional<MailMessage> current(const MailMessage& message);
} // namespace ThunderbirdMail
