#pragma once

#include "actions/ActionProvider.h"
#include "actions/mail/MailRules.h"

/// Reads, drafts, sends, answers, and deletes the user's emails, and creates rules for them.
class EmailActionProvider : public ActionProvider
{
public:
    /// The folder of contacts may begin with "~/".
    EmailActionProvider(std::shared_ptr<Mail> mail, const QString& rulesFile, const QString& contactsFolder = {})
        : m_mail(mail), m_rules(rulesFile, std::move(mail)), m_contactsFolder(contactsFolder)
    {
    }

    /// Applies the rules to new emails as long as this provider exists.
    void enforceRules() { m_rules.enforce(); }

    /// Always succeeds, because reading, sending, and drafting have different requirements. `resolve` says what's
    /// missing.
    Task<std::optional<QString>> checkAvailability(std::stop_token stop) override;
    /// The target's item depends on the action. For an answer or its draft, it's the original `MailMessage`. For
    /// deleting, it's the list of emails. For reading, it's the `MailSource`, which may be mentioned below the list.
    Task<ActionTarget> resolve(ActionRequest request, std::stop_token stop) override;
    Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) override;

    /// Whether an answer to this email is sent right away, instead of being opened in the user's email program.
    Task<bool> sendsReplyDirectly(MailMessage original);
    /// Returns a listed email with its full text. Throws an Error if it's gone.
    Task<MailMessage> loadFull(MailMessage message);

private:
    /// Adds what the user should know before the email is sent, such as that it lacks an attachment.
    Task<ActionTarget> withDoubts(ActionTarget target, ActionRequest request, std::stop_token stop);
    /// Returns the addresses that aren't mentioned in `knownText`, and don't occur in the user's contacts or last
    /// year's emails.
    Task<QStringList> unknownAmong(QStringList addresses, QString knownText, std::stop_token stop);
    Task<ActionTarget> resolveNumberedDeletion(ActionRequest deletion, QString numbers);
    Task<ActionTarget> resolveDeletion(ActionRequest request, std::stop_token stop);
    Task<ActionTarget> resolveRule(ActionRequest request, std::stop_token stop);
    /// Returns the full path of the mailbox that the user means. If there are several, asks which one.
    Task<QString> mailboxNamed(QString name);
    Task<QString> describeMatchingSenders(QString text, std::stop_token stop);
    Task<MailMessage> mailByNumber(QString number, std::optional<QList<MailMessage>> listed);

    Task<ActionResult> readInbox(ActionRequest request, ActionTarget target, std::stop_token stop);
    Task<ActionResult> draftEmail(ActionRequest request, std::stop_token stop);
    Task<ActionResult> sendEmail(ActionRequest request, std::stop_token stop);
    Task<ActionResult> draftReply(ActionRequest request, MailMessage original, std::stop_token stop);
    Task<ActionResult> replyToEmail(ActionRequest request, MailMessage original, std::stop_token stop);
    Task<ActionResult> deleteEmail(ActionRequest request, QList<MailMessage> matching);
    /// Opens the email in the user's email program, so that they can send it. The result also contains its text,
    /// because a program without an account would lose it.
    Task<ActionResult> openInMailProgram(ActionRequest request, OutgoingMail mail, QString text, std::stop_token stop);
    ActionResult createMailRule(const ActionRequest& request);

    const std::shared_ptr<Mail> m_mail;
    MailRules m_rules;
    const QString m_contactsFolder;
};
