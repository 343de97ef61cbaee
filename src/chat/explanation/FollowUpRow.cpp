/*
 * Takes a question by keyboard or voice and lets only one through at a time. `m_question` acts as
 * the lock: send() fills it and showLoading(false) clears it, so the owner must call that once the
 * question is answered or rejected. In the meantime the field can be edited, and its placeholder
 * shows the pending question.
 */
#include "chat/explanation/FollowUpRow.h"

#include "chat/window/composer/VoiceInputButton.h"
#include "ui/controls/Button.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/WaitingLabel.h"
#include "ui/Symbol.h"

#include <QLineEdit>
#include <QVBoxLayout>

namespace {
constexpr int buttonSize = Theme::step * 8;
} // namespace

// The voice button reads and writes the field through the two bound functions. They copy the
// pointer `m_input`, so that member must stay declared before `m_voice`.
FollowUpRow::FollowUpRow()
    : m_input(new QLineEdit), m_voice(new VoiceInputButton({std::bind_front(&QLineEdit::text, m_input),
                                                            std::bind_front(&QLineEdit::setText, m_input)})),
      m_send(new Button({}, Button::Kind::primary)), m_spinner(new Spinner(20)),
      m_waiting(new WaitingLabel({5s, 15s, 30s}, Theme::Text::caption))
{
    m_input->setAccessibleName(qtTrId("explanation.askFollowUp"));
    m_send->setIcon(icon(Symbol::up));
    m_send->setFixedSize(buttonSize, buttonSize);
    // The field starts empty and `textChanged` isn't emitted until it changes, so the first state
    // has to be set by hand.
    m_send->setEnabled(false);
    m_send->setToolTip(qtTrId("chatExtra.sendTooltip"));
    m_send->setAccessibleName(qtTrId("chatExtra.send"));
    m_waiting->setAlignment(Qt::AlignTrailing);
    connect(m_input, &QLineEdit::returnPressed, this, &FollowUpRow::send);
    connect(m_send, &QPushButton::clicked, this, &FollowUpRow::send);
    connect(m_input, &QLineEdit::textChanged, this,
            [this](const QString& text) { m_send->setEnabled(!text.trimmed().isEmpty()); });
    connect(m_input, &QLineEdit::textChanged, m_voice, &VoiceInputButton::noticeEdit);
    connect(m_voice, &VoiceInputButton::spoken, this, &FollowUpRow::send);
    connect(m_voice, &VoiceInputButton::listeningChanged, this, &FollowUpRow::showPlaceholder);

    // The Send button and the spinner share the same space, so that the field's width never changes.
    auto* sendOrSpinner = new QWidget;
    sendOrSpinner->setFixedSize(buttonSize, buttonSize);
    auto* sendLayout = new QHBoxLayout(sendOrSpinner);
    sendLayout->addWidget(m_send);
    sendLayout->addWidget(m_spinner, 0, Qt::AlignCenter);

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step);
    row->addWidget(m_input, 1);
    row->addWidget(m_voice);
    row->addWidget(sendOrSpinner);
    auto* layout = new QVBoxLayout(this);
    layout->setSpacing(Theme::step);
    layout->addWidget(m_waiting);
    layout->addLayout(row);
    setFocusProxy(m_input);
    showLoading(false);
}

void FollowUpRow::showLoading(bool isLoading)
{
    // Clear the question before showPlaceholder(), which would otherwise go on showing it.
    if (!isLoading)
        m_question.clear();
    showPlaceholder();
    m_input->setFocus();
    m_send->setVisible(!isLoading);
    m_spinner->setVisible(isLoading);
    if (isLoading)
        m_waiting->start();
    else
        m_waiting->stop();
}

void FollowUpRow::resume()
{
    m_voice->stopListening();
    m_input->selectAll();
}

void FollowUpRow::putBack(const QString& question)
{
    // Even a field with only spaces counts as started. Setting the text enables the Send button
    // again through `textChanged`.
    if (m_input->text().isEmpty())
        m_input->setText(question);
}

void FollowUpRow::send()
{
    const QString question = m_input->text().trimmed();
    // The Return key gets here even if the Send button is hidden or disabled, so both conditions
    // are checked again.
    if (question.isEmpty() || !m_question.isEmpty())
        return;
    // Set this before emitting: if a slot calls showLoading(false) at once, the lock must already
    // be there to be cleared. The signal carries the local copy, which such a call leaves intact.
    m_question = question;
    m_voice->stopListening();
    m_input->clear();
    Q_EMIT asked(question);
}

void FollowUpRow::showPlaceholder()
{
    if (m_voice->isListening())
        m_input->setPlaceholderText(qtTrId("chat.listening"));
    else
        m_input->setPlaceholderText(m_question.isEmpty() ? qtTrId("explanation.askFollowUp") : m_question);
}
