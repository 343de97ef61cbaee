#pragma once

#include "platform/MailMessage.h"

#include <optional>

enum class TriageAction { reply, archive, ignore, flag };

struct TriagedEmail
{
    MailMessage original = {}; ///< also determines who the reply goes to
    QString aiSummary = {};
    TriageAction suggestedAction = TriageAction::archive;
    std::optional<QString> draftedReply = {};
    bool isApproved = false;

    bool canBeAnswered() const { return draftedReply && !original.replyRecipients().first().address.isEmpty(); }
};

struct TriageCategory
{
    QString name = {};
    QList<TriagedEmail> emails = {};
};

struct InboxTriageResult
{
    qsizetype scannedCount = 0;  ///< all emails that were listed, including those already read
    qsizetype unsortedCount = 0; ///< unread emails that the model didn't put into any group
    QList<TriageCategory> categories = {};
};
