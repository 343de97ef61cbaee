#pragma once

#include "platform/MailMessage.h"

#include <optional>

enum class TriageAction { reply, archive, ignore, flag };

struct TriagedEmail
{
    MailMessage original = {}; ///< the reply can reach only those who get an answer to it
    QString aiSummary = {};
    TriageAction suggestedAction = TriageAction::archive;
    std::optional<QString> draftedReply = {};
    bool isApproved = false;

    bool canBeAnswered() const { return draftedReply && !original.answerGoesTo().first().address.isEmpty(); }
};

struct TriageCategory
{
    QString name = {};
    QList<TriagedEmail> emails = {};
};

struct InboxTriageResult
{
    qsizetype scannedCount = 0;  ///< the mails that were listed, read ones too
    qsizetype unsortedCount = 0; ///< the unread ones for which the model named no group
    QList<TriageCategory> categories = {};
};
