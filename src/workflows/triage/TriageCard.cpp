/*
 * Shows one email with its summary and draft, and keeps the status of the reply up to date. The
 * card doesn't send or remove anything itself, but emits a signal for each button and leaves the
 * work to its owner. When TriageReplies reports a change for this email, the card reads the
 * outcome again and updates the text, the status and the button from it. A card that is created
 * later therefore shows the same state.
 */
#include "workflows/triage/TriageCard.h"

#include "base/text/Text.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/labels/LongWords.h"
#include "ui/labels/StatusLabel.h"

#include <QVBoxLayout>

namespace {
Label* newText(const QString& text, Theme::Text size, Label::Tone tone = Label::Tone::normal)
{
    auto* label = new Label(withBreaksInLongWords(text), size, tone);
    // An explicit minimum replaces the one that Qt derives from the text, so a long text can't
    // make the card wider than the list.
    label->setMinimumWidth(1);
    return label;
}

/// Names the recipients, unless the reply only goes to the sender.
QString draftTitle(const MailMessage& mail)
{
    const QList<MailAddress> people = mail.replyRecipients();
    if (people.size() == 1 && people.first().address == mail.sender.address)
        return qtTrId("triage.draftReply");
    QStringList names;
    // Shortens the name but not the address, so that the user can see exactly where the reply
    // goes.
    for (const MailAddress& each : people)
        names << MailAddress{firstCharacters(each.name, 80), each.address}.text();
    return qtTrId("triage.draftReplyTo").arg(names.join(u", "));
}

// The caller creates the reply label and keeps the pointer, because its text changes with the
// outcome. The box becomes its parent.
QWidget* newDraft(const MailMessage& mail, Label* reply)
{
    auto* box = new DynamicBackgroundView(Theme::Color::window, Theme::controlRadius);
    box->setHasBorder(false);
    auto* column = new QVBoxLayout(box);
    column->setContentsMargins(Theme::step * 3, Theme::step * 2, Theme::step * 3, Theme::step * 2);
    column->setSpacing(Theme::step);
    column->addWidget(newText(draftTitle(mail), Theme::Text::caption));
    column->addWidget(reply);
    return box;
}
} // namespace

// The order of the members matters: the reply label has to exist before the box that it's put
// into.
TriageCard::TriageCard(const TriagedEmail& email, const TriageReplies& replies)
    : DynamicBackgroundView(Theme::Color::card), m_email(email), m_replies(replies),
      m_replyLabel(newText({}, Theme::Text::body)), m_draftBox(newDraft(email.original, m_replyLabel)),
      m_status(new StatusLabel), m_approveButton(new Button(qtTrId("triage.approveAndSend")))
{
    auto* skip = new Button(qtTrId("triage.skip"), Button::Kind::quiet);
    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 2);
    row->addWidget(m_status, 1);
    row->addStretch();
    row->addWidget(skip);
    row->addWidget(m_approveButton);

    // The sender chooses the name and the subject, so both are cut to keep the card at a
    // reasonable size.
    const MailAddress sender{firstCharacters(email.original.sender.name, 80), email.original.sender.address};
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 4, Theme::step * 3, Theme::step * 4, Theme::step * 3);
    column->setSpacing(Theme::step);
    column->addWidget(newText(qtTrId("triage.from").arg(sender.text()), Theme::Text::heading));
    column->addWidget(
        newText(qtTrId("triage.subject").arg(firstCharacters(email.original.subject, 200)), Theme::Text::body));
    column->addWidget(newText(email.aiSummary, Theme::Text::body, Label::Tone::secondary));
    column->addSpacing(Theme::step);
    column->addWidget(m_draftBox);
    column->addSpacing(Theme::step);
    column->addLayout(row);

    connect(skip, &Button::clicked, this, &TriageCard::skipped);
    connect(m_approveButton, &Button::clicked, this, &TriageCard::approved);
    // The signal is emitted for all emails, so each card has to pick out its own.
    connect(&replies, &TriageReplies::changed, this, [this](const QString& emailId) {
        if (emailId == m_email.original.id)
            showOutcome();
    });
    // Also needed without a change, because an earlier triage may have left an outcome for this
    // email.
    showOutcome();
}

void TriageCard::showOutcome()
{
    using enum TriageReplies::State;
    using enum StatusLabel::Status;
    // An email without a stored outcome gets the default one, which is unsent and has no text. A
    // refused one has no text either, so the draft is shown again.
    const auto [state, refusal, proposed] = m_replies.outcome(m_email);
    // The reply that was sent may be the draft from an earlier triage.
    const std::optional<QString> reply = proposed ? proposed : m_email.draftedReply;
    m_replyLabel->setText(withBreaksInLongWords(reply.value_or(QString())));
    m_draftBox->setVisible(reply.has_value());

    // There is a draft, so the missing part must be the address. An outcome takes precedence over
    // this warning.
    const bool lacksAddress = m_email.draftedReply && !m_email.canBeAnswered();
    if (state == sending)
        m_status->setStatus(qtTrId("triage.onItsWay"), neutral);
    else if (state == sent)
        m_status->setStatus(qtTrId("triage.sent"), success);
    else if (state == opened)
        m_status->setStatus(qtTrId("triage.opened"), neutral);
    else if (state == refused)
        m_status->setStatus(refusal, danger);
    else if (lacksAddress)
        m_status->setStatus(qtTrId("triage.noAddress"), warning);
    m_status->setVisible(state != unsent || lacksAddress);

    // Qt would move the focus to the next card's button and scroll there, so move it to this card first.
    if (m_approveButton->hasFocus())
        setFocus();
    // Stays enabled after a refusal or after the reply was opened, so the user can try again.
    m_approveButton->setEnabled(m_replies.canSend(m_email));
}
