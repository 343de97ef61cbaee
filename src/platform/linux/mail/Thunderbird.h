#pragma once

#include "platform/linux/mail/ThunderbirdProfile.h"
#include "platform/Mail.h"

/// The blocking side of `Mail` for the user's Thunderbird, whose inboxes are only read, all in one list.
class Thunderbird
{
public:
    explicit Thunderbird(const ThunderbirdProfile& profile) : m_profile(profile) {}

    const ThunderbirdProfile& profile() const { return m_profile; }

    QList<MailMessage> list(const MailQuery& query, std::stop_token stop) const;
    std::optional<MailMessage> current(const MailMessage& message) const;
    /// Invalid while Thunderbird has stored none.
    QDateTime lastDelivery() const;
    MailSource source() const { return {QStringLiteral("Thunderbird"), m_profile.closedSince(), true}; }

private:
    ThunderbirdProfile m_profile;
};
