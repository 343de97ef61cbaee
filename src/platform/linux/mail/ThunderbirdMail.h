#pragma once

#include "platform/linux/mail/ThunderbirdProfile.h"
#include "platform/Mail.h"

/// The blocking part of `Mail` for Thunderbird's inboxes. Their files are never changed. An mbox contains all complete
/// emails, even deleted ones; the index next to it says which ones still exist.
namespace ThunderbirdMail {
/// The emails of all inboxes in one list.
QList<MailMessage> list(const ThunderbirdProfile& profile, const MailQuery& query, std::stop_token stop);

/// Whether this email is from Thunderbird, not from a Maildir.
bool contains(const MailMessage& message);
std::optional<MailMessage> current(const MailMessage& message);
} // namespace ThunderbirdMail
