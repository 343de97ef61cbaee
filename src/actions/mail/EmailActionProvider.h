#pragma once

#include "actions/ActionProvider.h"
#include "actions/mail/MailRules.h"

/// Reads, drafts, sends, answers and deletes the user's mail, and makes rules for it.
class EmailActionProvider : public ActionProvider
{
public:
    EmailActionProvider(std::shared_ptr<Mail> mail, const QString& rulesFile)
        : m_mail(mail), m_rules(rulesFile, std::move(mail))
    {
    }

    /// Applies the rules to new mail for as long as this provider lives.
    void enforceRules() { m_rules.enforce(); }

    /// Never objects: reading, sending and drafting each need something else, and `settle` says what is missing.
    Task<std::optional<QString>> checkAvailability(std::stop_token stop) override;
    /// The item of a reply or a reply draft is the `MailMessage` that it answers, that of a deletion the list of mails,
    /// that of a read the `MailSource`, of which a remark then stands below the list.
    Task<ActionTarget> settle(ActionRequest request, std::stop_token stop) override;
    Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) override;

    /// Whether an answer to this mail is sent at once, and not opened in the user's mail program.
    Task<bool> sendsAnswerTo(MailMessage original);
    /// A mail that was listed, with its whole text. Throws an Error when it is gone.
    Task<MailMessage> inFull(MailMessage message);

private:
    Task<ActionTarget> settleNumbered(ActionRequest deletion, QString numbers);
    Task<ActionTarget> settleDeletion(ActionRequest request, std::stop_token stop);
    Task<ActionTarget> settleRule(ActionRequest request, std::stop_token stop);
    /// The whole path of the mailbox that the user means; asks them which it is when there are several.
    Task<QString> mailboxNamed(QString name);
    Task<QString> everybodyMeantBy(QString words, std::stop_token stop);
    Task<MailMessage> numbered(QString number, std::optional<QList<MailMessage>> listed);

    Task<ActionResult> readInbox(ActionRequest request, ActionTarget target, std::stop_token stop);
    Task<ActionResult> draftEmail(ActionRequest request, std::stop_token stop);
    Task<ActionResult> sendEmail(ActionRequest request, std::stop_token stop);
    Task<ActionResult> draftReply(ActionRequest request, MailMessage original, std::stop_token stop);
    Task<ActionResult> replyToEmail(ActionRequest request, MailMessage original, std::stop_token stop);
    Task<ActionResult> deleteEmail(ActionRequest request, QList<MailMessage> matching);
    /// Leaves the sending to the user, who gets the words and below them the mail: a program without an account loses
    /// it.
    Task<ActionResult> open(ActionRequest request, OutgoingMail mail, QString words, std::stop_token stop);
    ActionResult createMailRule(const ActionRequest& request);

    const std::shared_ptr<Mail> m_mail;
    MailRules m_rules;
};
