/*
 * Lists, drafts, sends, answers and deletes emails, and creates mail rules, in two steps. resolve
 * first finds out what a request refers to and collects recipients, a description and doubts in a
 * target; execute then acts on the request and that target. The type of the target's item links
 * the two: a MailMessage is the email to answer, a list of them is what to delete, and a
 * MailSource says where a list comes from. Access to mail goes through m_mail, and new rules go to
 * m_rules. Helpers throw an Error when they can't go on, which execute turns into a failed result.
 */
#include "actions/mail/EmailActionProvider.h"

#include "actions/ActionDate.h"
#include "actions/mail/MailRequest.h"
#include "actions/mail/MailText.h"
#include "actions/OpenQuestion.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "platform/Contacts.h"

using namespace Qt::StringLiterals;

namespace {
QString unsupportedMessage(ActionType action)
{
    return qtTrId("action.unsupported").arg(displayName(action));
}

QString withSubject(const QString& text, const OutgoingMail& mail)
{
    // simplified() keeps the subject in one line, so a line break in it can't begin what looks
    // like another header. Direction changes are removed from the whole text, including the
    // recipients that withHeaders puts in front.
    return withoutDirectionChanges(text + u"\nSUBJECT: "_s + mail.subject.simplified());
}

QString withHeaders(const QString& text, const OutgoingMail& reply)
{
    QStringList people;
    for (const MailAddress& each : reply.to)
        people << each.text();
    return withSubject(text + u"\nTO: "_s + people.join(u", "), reply);
}

ActionRequest listToRead(const QString& sender = {})
{
    // Goes along with an open question, so that the user gets a list to choose from. Without a
    // sender, the list isn't narrowed down.
    return {.provider = ActionProviderType::email,
            .actionType = ActionType::read,
            .parameters = {{u"sender"_s, sender}},
            .reasoning = u"To find the email"_s};
}

/// A note below a list that says where its emails come from.
QString remarkOn(const ActionTarget& target)
{
    // The pointer form of any_cast gives null for another type instead of throwing, so a target
    // without a source simply gets no remark.
    const auto* const source = std::any_cast<MailSource>(&target.item);
    if (!source || source->name.isEmpty())
        return {};
    return u'\n' + (source->asOf ? qtTrId("action.email.sourceClosed").arg(source->name, displayDate(*source->asOf))
                                 : qtTrId("action.email.source").arg(source->name));
}

ActionTarget newMail(const ActionRequest& request)
{
    const OutgoingMail mail = MailRequest::newMail(request);
    ActionTarget target;
    // People in "cc" count as recipients too, so withDoubts checks their addresses like the
    // others. A field without people isn't put into the parameters.
    for (const auto& [key, people] : {std::pair{u"to"_s, mail.to}, {u"cc"_s, mail.cc}}) {
        for (const MailAddress& each : people)
            target.recipients << each.address;
        if (!people.isEmpty())
            target.parameters.insert(key, Mail::listOf(people));
    }
    return target;
}

/// The email program chooses the account for a draft.
ActionTarget answerTo(const MailMessage& mail, bool isDraft)
{
    ActionTarget target{.item = mail, .description = MailText::recipients(mail)};
    for (const MailAddress& each : mail.replyRecipients()) {
        // A single recipient without an address stops the whole answer. Otherwise, it would go to
        // fewer people than the user expects.
        if (each.address.isEmpty())
            throw Error(qtTrId("action.email.missingRecipient"));
        target.recipients << Mail::normalAddress(each.address);
    }
    if (!isDraft && !mail.deliveredTo.isEmpty())
        target.description += u'\n' + qtTrId("action.email.leavesFrom").arg(mail.deliveredTo);
    return target;
}
} // namespace

Task<std::optional<QString>> EmailActionProvider::checkAvailability(std::stop_token)
{
    co_return std::nullopt;
}

Task<ActionTarget> EmailActionProvider::resolve(ActionRequest request, std::stop_token stop)
{
    using enum ActionType;
    // Refuse impossible requests here, before the user is asked.
    const bool changes = request.actionType == remove || request.actionType == createRule;
    // Writing an email doesn't depend on the source, so drafts, new emails and answers go on with
    // an empty one.
    const MailSource source = changes || request.actionType == read ? co_await m_mail->source() : MailSource();
    if (changes && source.isReadOnly)
        throw Error(qtTrId("mail.onlyRead"));
    const std::optional<QString> number = MailRequest::number(request);
    switch (request.actionType) {
    case read:
        co_return ActionTarget{.item = source};
    case draft:
    case send:
    case reply:
        // The number decides between an answer and a new email, not the action type: a "send" or
        // "draft" with a number answers the listed email.
        if (number)
            co_return co_await withDoubts(
                answerTo(co_await mailByNumber(*number, request.lists.mails), MailRequest::isDraft(request)), request,
                stop);
        co_return co_await withDoubts(newMail(request), request, stop);
    case remove:
        co_return co_await (number ? resolveNumberedDeletion(request, *number) : resolveDeletion(request, stop));
    case createRule:
        co_return co_await resolveRule(request, stop);
    default:
        throw Error(unsupportedMessage(request.actionType));
    }
}

Task<ActionTarget> EmailActionProvider::withDoubts(ActionTarget target, ActionRequest request, std::stop_token stop)
{
    if (MailRequest::promisesAttachment(request))
        target.doubts << qtTrId("action.email.onlyText");
    if (const QString bcc = request.parameters.value(u"bcc"_s).simplified(); !bcc.isEmpty())
        target.doubts << qtTrId("action.email.noBcc").arg(bcc);
    // Keeps the recipients that were already written to, ignoring case. An empty result means that
    // there is nothing to warn about.
    QStringList earlierRecipients = target.recipients;
    earlierRecipients.removeIf(
        [&](const QString& address) { return !request.writtenTo.contains(address, Qt::CaseInsensitive); });
    // Don't compare the texts: after "Thanks!", small models repeat their last email in other words. Drafts aren't
    // sent.
    if (!earlierRecipients.isEmpty() && !MailRequest::isDraft(request))
        target.doubts << qtTrId("action.email.alreadyWritten").arg(earlierRecipients.join(u", "));
    if (MailRequest::number(request)) // the recipients of an answer are from the email itself
        co_return target;
    const QStringList unknownAddresses = co_await unknownAmong(target.recipients, request.knownText, stop);
    if (!unknownAddresses.isEmpty())
        target.doubts << qtTrId("action.unknownAddress").arg(unknownAddresses.join(u", "));
    co_return target;
}

// Returns the addresses that nothing vouches for. It first looks at the known text, then at the
// contacts, and finally asks the mailbox about the past year. An address that is found drops out,
// so the later steps have less to do.
Task<QStringList> EmailActionProvider::unknownAmong(QStringList addresses, QString knownText, std::stop_token stop)
{
    addresses.removeIf([&](const QString& address) { return MailRequest::isMentioned(address, knownText); });
    if (addresses.isEmpty())
        co_return addresses;
    // The folder is copied into the lambda, so the worker thread doesn't have to access this
    // object while it reads the contacts.
    for (const Contact& contact :
         co_await onWorker([folder = expandHome(m_contactsFolder)] { return Contacts::inFolder(folder); })) {
        for (const QString& knownAddress : contact.emailAddresses)
            addresses.removeIf(
                [&](const QString& address) { return MailAddress{.address = address}.isReferredToBy(knownAddress); });
    }
    QStringList unknownAddresses;
    for (const QString& address : std::as_const(addresses)) {
        // An error while looking leaves the address unknown and the loop goes on. The user then
        // gets a doubt instead of a failure.
        try {
            if (co_await m_mail->hasCorrespondent(address, QDateTime::currentDateTimeUtc().addYears(-1), stop))
                continue;
        } catch (const Error&) { // users without a mailbox can send emails, too
        }
        unknownAddresses << address;
    }
    co_return unknownAddresses;
}

Task<ActionTarget> EmailActionProvider::resolveNumberedDeletion(ActionRequest deletion, QString numbers)
{
    QList<MailMessage> mails;
    // "2, 5" loads the second and the fifth email of the list. If one number can't be resolved,
    // mailByNumber throws and nothing is offered for deletion.
    for (const QString& number : numbers.split(u','))
        mails << co_await mailByNumber(number.trimmed(), deletion.lists.mails);
    ActionTarget target{.item = mails,
                        .description = MailText::deletionSummary(mails, co_await m_mail->nameOf(Mail::trash))};
    // split() returns at least one part, even for empty text, so first() has an email here.
    // Several emails are confirmed as a group; a single one is compared with what the request says
    // about it.
    if (mails.size() > 1)
        target.doubts << qtTrId("action.email.deletesSeveral");
    else if (!MailRequest::mayReferTo(deletion, mails.first()))
        target.doubts << qtTrId("action.maybeAnother");
    co_return target;
}

Task<ActionTarget> EmailActionProvider::resolveDeletion(ActionRequest request, std::stop_token stop)
{
    const MailQuery query = MailRequest::deletionQuery(request);
    const QList<MailMessage> matching = co_await m_mail->list(query, stop);
    if (matching.isEmpty()) // the subject, for example, may not be exact
        throw OpenQuestion(qtTrId("action.email.noneToDelete"), listToRead(query.sender));
    const QString trash = co_await m_mail->nameOf(Mail::trash);
    QList<MailMessage> seen = matching; // "the one from Ann" is the one in the list that the user has just read
    const QList<MailMessage> listed = request.lists.mails.value_or(QList<MailMessage>());
    // Keeps the matching emails that are also in the user's list. Without a list, none remain, and
    // all matching emails are offered below.
    seen.removeIf([&](const MailMessage& mail) { return !std::ranges::count(listed, mail.id, &MailMessage::id); });
    // If sixty emails match but the user has just seen one of them, only that one is deleted, and
    // the doubt mentions the other 59. If several were listed, the choice isn't clear, so this
    // shortcut doesn't apply.
    if (seen.size() == 1 && matching.size() > 1)
        co_return {.item = seen,
                   .description = MailText::deletionSummary(seen, trash),
                   .doubts = {qtTrId("action.email.onlyListed").arg(matching.size() - 1)}};
    const QString heading = qtTrId("action.email.toDelete").arg(trash, QString::number(matching.size()));
    ActionTarget target{.item = matching, .description = MailText::summary(heading, matching)};
    if (matching.size() > 1) // "the email from Ann" may turn out to be sixty
        target.doubts << qtTrId("action.email.deletesAll");
    co_return target;
}

Task<ActionTarget> EmailActionProvider::resolveRule(ActionRequest request, std::stop_token stop)
{
    ActionTarget target;
    MailRule rule = MailRequest::rule(request);
    if (rule.action == MailRule::Action::move) {
        // createMailRule gets just the request and builds its rule again, so the name found here
        // is passed on in the target's parameters and not in this rule.
        rule.destination = co_await mailboxNamed(rule.destination);
        target.parameters.insert(u"destination"_s, rule.destination);
    }
    // A complete address names one sender. Other text, such as a name, may match several, so the
    // description lists emails that it matches now, and a doubt is added if the rule has a
    // mailbox.
    const bool isForSingleSender = MailAddress::isComplete(rule.sender);
    target.description = isForSingleSender ? rule.sender : co_await describeMatchingSenders(rule.sender, stop);
    // Text that isn't a complete address can't be looked up as one, so this check is left out for
    // it.
    if (isForSingleSender && !(co_await unknownAmong({rule.sender}, request.knownText, stop)).isEmpty())
        target.doubts << qtTrId("action.unknownAddress").arg(rule.sender);
    if (const std::optional<QString> mailbox = rule.mailbox()) {
        target.description += u'\n' + qtTrId("action.email.goesTo").arg(co_await m_mail->nameOf(*mailbox));
        if (!isForSingleSender)
            target.doubts << qtTrId("action.email.ruleForName").arg(rule.sender);
    }
    co_return target;
}

Task<QString> EmailActionProvider::mailboxNamed(QString name)
{
    // A name that can't be resolved becomes a question with the same message, so the user can give
    // another one.
    try {
        co_return co_await m_mail->nameOf(name);
    } catch (const Error& error) {
        throw OpenQuestion(error.message());
    }
}

Task<QString> EmailActionProvider::describeMatchingSenders(QString text, std::stop_token stop)
{
    const QList<MailMessage> mails = co_await m_mail->list({.sender = text}, stop);
    co_return MailText::summary(qtTrId("action.email.ruleHits").arg(mails.size()), mails);
}

Task<MailMessage> EmailActionProvider::mailByNumber(QString number, std::optional<QList<MailMessage>> listed)
{
    // toLongLong() returns 0 for text that isn't a number, which leads to the question just like a
    // missing list. In a list of ten, "10" gives the last email, and "11" is an error.
    const qsizetype position = number.toLongLong();
    if (position < 1 || !listed) // small models sometimes write "unknown"
        throw OpenQuestion(qtTrId("action.whichOne"), listToRead());
    if (position > listed->size())
        throw Error(qtTrId("action.email.outOfRange"));
    co_return co_await loadFull(listed->at(position - 1));
}

Task<MailMessage> EmailActionProvider::loadFull(MailMessage message)
{
    // Both resolve and execute come through here for an answer, because the email may be moved or
    // deleted while the user is still deciding.
    const std::optional<MailMessage> currentMessage = co_await m_mail->current(message);
    if (!currentMessage)
        throw OpenQuestion(qtTrId("action.email.gone"));
    co_return *currentMessage;
}

Task<ActionResult> EmailActionProvider::execute(ActionRequest request, ActionTarget target, std::stop_token stop)
{
    try {
        // This has to come before the switch, because an answer may have the action type of a
        // draft or of a new email. For other items, the pointer is null.
        if (const auto* const answered = std::any_cast<MailMessage>(&target.item)) {
            const MailMessage original = co_await loadFull(*answered);
            if (MailRequest::isDraft(request))
                co_return co_await draftReply(request, original, stop);
            co_return co_await replyToEmail(request, original, stop);
        }
        switch (request.actionType) {
        case ActionType::read:
            co_return co_await readInbox(request, target, stop);
        case ActionType::draft:
            co_return co_await draftEmail(request, stop);
        case ActionType::send:
            co_return co_await sendEmail(request, stop);
        case ActionType::remove:
            // Needs the list that both ways of resolving a deletion store in the target. any_cast
            // throws if the item has another type.
            co_return co_await deleteEmail(request, std::any_cast<QList<MailMessage>>(target.item));
        case ActionType::createRule:
            co_return createMailRule(request);
        default:
            co_return ActionResult::failed(unsupportedMessage(request.actionType));
        }
    } catch (const Error& error) {
        co_return ActionResult::failed(MailRequest::failure(request) + u": "_s + error.message());
    }
}

Task<ActionResult> EmailActionProvider::readInbox(ActionRequest request, ActionTarget target, std::stop_token stop)
{
    const QString remark = remarkOn(target);
    MailQuery query = MailRequest::listQuery(request);
    const qsizetype limit = query.limit;
    // With a limit of 20, 21 emails are requested. If all of them arrive, the last is removed
    // again and the user is told that there are more. The minimum keeps the addition from
    // overflowing when the limit is already the largest number.
    if (!query.sender.isEmpty() && limit > 0)
        query.limit = std::min(limit, std::numeric_limits<qsizetype>::max() - 1) + 1; // to see if there are more
    QList<MailMessage> mails = co_await m_mail->list(query, stop);
    const bool hasMore = mails.size() > limit;
    if (hasMore)
        mails.resize(limit);
    // Without matches, no list is stored in the result, because there are no numbers to refer to.
    if (mails.isEmpty() && !query.sender.isEmpty()) {
        const QString days = QString::number(MailRequest::days(request));
        co_return ActionResult::executed(qtTrId("action.email.noneFrom").arg(query.sender, days) + remark);
    }
    ActionResult result = ActionResult::executed(MailText::formatEmailList(mails));
    if (hasMore)
        *result.output += u'\n' + qtTrId("action.email.more").arg(limit);
    *result.output += remark;
    // Has to be the same list, in the same order, as the formatted text. mailByNumber uses the
    // number as a position, so an additional or moved email would make it pick the wrong one.
    result.lists.mails = mails;
    result.gist =
        u"The user has read a list of %1 emails, but you can't see it. They refer to an email by its number, which "
        "is its `messageIndex`."_s.arg(mails.size());
    co_return result;
}

Task<ActionResult> EmailActionProvider::openInMailProgram(ActionRequest request, OutgoingMail mail, QString text,
                                                          std::stop_token stop)
{
    ActionResult result = ActionResult::executed(text);
    result.isLeftToUser = true;
    // The error is handled here and not in execute, because the result still has to get the text
    // to copy. A failed attempt replaces the result, and with it the mark that the rest is left to
    // the user.
    try {
        co_await m_mail->draft(mail, stop);
    } catch (const Error& error) {
        result = ActionResult::failed(MailRequest::failure(request) + u": "_s + error.message());
    }
    // Set after success and failure alike, so the user can paste the text into a mail program by
    // hand.
    result.textToCopy = mail.text.trimmed();
    co_return result;
}

Task<ActionResult> EmailActionProvider::draftEmail(ActionRequest request, std::stop_token stop)
{
    const OutgoingMail mail = MailRequest::newMail(request);
    const QString to = request.parameters.value(u"to"_s);
    const QString text = qtTrId("action.email.drafted").arg(to.isEmpty() ? qtTrId("action.email.recipient") : to);
    // This function isn't a coroutine and just passes the task on. That works because
    // openInMailProgram takes its parameters by value, so they don't depend on the local variables
    // here.
    return openInMailProgram(request, mail, withSubject(text, mail), stop);
}

Task<ActionResult> EmailActionProvider::sendEmail(ActionRequest request, std::stop_token stop)
{
    const OutgoingMail mail = MailRequest::newMail(request);
    const QString to = request.parameters.value(u"to"_s);
    // If the email can't be sent directly, it is opened in the mail program, and the report says
    // so instead of claiming that it was sent.
    if (!co_await m_mail->canSend(mail, stop))
        co_return co_await openInMailProgram(request, mail, withSubject(qtTrId("action.email.opened").arg(to), mail),
                                             stop);
    co_await m_mail->send(mail, stop);
    co_return ActionResult::executed(qtTrId("action.email.sent").arg(to));
}

Task<ActionResult> EmailActionProvider::draftReply(ActionRequest request, MailMessage original, std::stop_token stop)
{
    OutgoingMail reply = MailRequest::reply(request, original);
    const QString text = withHeaders(qtTrId("action.email.replyDrafted"), reply);
    // The quoted original goes below the answer and so also becomes part of the text to copy. The
    // report in `text` doesn't include it.
    reply.text += u"\n\n"_s + MailText::quotation(original);
    return openInMailProgram(request, reply, text, stop);
}

Task<bool> EmailActionProvider::sendsReplyDirectly(MailMessage original)
{
    // Fills in just the recipients, because there is no written answer yet. The empty stop token
    // means that this check can't be cancelled.
    return m_mail->canSend({.to = original.replyRecipients()}, {});
}

Task<ActionResult> EmailActionProvider::replyToEmail(ActionRequest request, MailMessage original, std::stop_token stop)
{
    const OutgoingMail reply = MailRequest::reply(request, original);
    if (!co_await m_mail->canSend(reply, stop))
        co_return co_await openInMailProgram(request, reply, withHeaders(qtTrId("action.email.replyOpened"), reply),
                                             stop);
    // The original is marked after sending, so a failed attempt doesn't leave it looking answered.
    co_await m_mail->send(reply, stop);
    try {
        co_await m_mail->mark(original, Mail::Mark::answered);
    } catch (const Error&) { // if this were reported as a failure, the user would send the email again
        logLine(u"Couldn't mark an email as answered"_s);
    }
    QString outcome = withHeaders(qtTrId("action.email.replySent"), reply);
    if (!reply.from.isEmpty())
        outcome += u"\nFROM: "_s + reply.from;
    co_return ActionResult::executed(outcome);
}

Task<ActionResult> EmailActionProvider::deleteEmail(ActionRequest request, QList<MailMessage> matching)
{
    QStringList deletedEmails;
    // Reads the list of deleted emails when it's called, so it can report a partial result as well
    // as the final one. Numbered deletions show the emails themselves, and others show the count
    // and the criteria.
    const auto outcome = [&] {
        if (MailRequest::number(request))
            return qtTrId("action.email.deletedOne").arg(deletedEmails.join(u"\n\n"));
        const MailQuery query = MailRequest::deletionQuery(request);
        QStringList criteria;
        if (!query.sender.isEmpty())
            criteria << qtTrId("action.email.fromSender").arg(query.sender);
        if (!query.subject.isEmpty())
            criteria << qtTrId("action.email.withSubject").arg(query.subject);
        return qtTrId("action.email.deleted").arg(QString::number(deletedEmails.size()), criteria.join(u' '));
    };
    try {
        for (const MailMessage& message : matching) {
            // An email that move() returns false for isn't counted as deleted, and the loop
            // continues with the next one.
            if (co_await m_mail->move(message, Mail::trash))
                deletedEmails << MailText::description(message);
        }
    } catch (const Error& error) {
        // If the third of five emails fails after two were moved, the message contains the error
        // and what happened to those two. Otherwise, the user would believe that nothing was
        // deleted.
        throw Error(deletedEmails.isEmpty() ? error.message() : error.message() + u'\n' + outcome());
    }
    // A numbered email was chosen from a list, so if none could be moved, the user is asked again.
    // A deletion by sender or subject reports a count of 0 instead.
    if (deletedEmails.isEmpty() && MailRequest::number(request))
        throw OpenQuestion(qtTrId("action.email.gone"));
    QString report = outcome();
    if (!deletedEmails.isEmpty())
        report += u'\n' + qtTrId("action.email.goesTo").arg(co_await m_mail->nameOf(Mail::trash));
    ActionResult result = ActionResult::executed(report);
    // The result contains no new list, so "5" still means the fifth email after the second was
    // deleted.
    if (MailRequest::number(request))
        result.gist = u"Emails deleted: %1. The others in the list keep their numbers."_s.arg(deletedEmails.size());
    co_return result;
}

ActionResult EmailActionProvider::createMailRule(const ActionRequest& request)
{
    // Reads the rule from the request again, so the parameters must already contain the final
    // mailbox name for a rule that moves emails.
    const MailRule rule = MailRequest::rule(request);
    m_rules.add(rule);
    return ActionResult::executed(
        qtTrId("action.email.ruleCreated").arg(rule.description(), rule.sender, m_rules.path()));
}
