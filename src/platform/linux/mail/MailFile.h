#pragma once

#include "platform/linux/mail/GMime.h"

/// One mail on disk. What is broken in it reads as empty.
class MailFile
{
public:
    /// Nothing when the file is gone; throws an Error when it can't be opened.
    static std::optional<MailFile> open(const QString& path);

    MailAddress sender() const;
    QString subject() const;
    /// When the last server took it; invalid when none has said so.
    QDateTime received() const;
    QStringList thread() const;
    /// Attachments aren't part of it.
    QString text() const;
    /// The iCalendar part with which a calendar program invites; empty for its answers and cancellations.
    QByteArray invitation() const;

private:
    const char* header(const char* name) const;

    Mime::Owned<GMimeMessage> m_message; ///< null when the file holds no mail
};
