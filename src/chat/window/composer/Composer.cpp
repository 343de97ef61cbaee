/*
 * Collects the next question from typing, dictation and attached files, and hands it over in a
 * single signal. Changes to the text or the files lead to two methods: showState() derives the
 * buttons and the placeholder from the current state, and saveDraft() stores what is there, so
 * that restoreDraft() can bring it back once. send() empties everything before it emits
 * questionAsked, and putBack() is the way back for a question that wasn't sent.
 */
#include "chat/window/composer/Composer.h"

#include "base/Log.h"
#include "base/text/Text.h"
#include "chat/window/composer/ChatInputView.h"
#include "chat/window/composer/ModelPicker.h"
#include "chat/window/composer/PendingAttachments.h"
#include "chat/window/composer/VoiceInputButton.h"
#include "storage/UnfinishedTexts.h"
#include "ui/controls/Button.h"
#include "ui/controls/IconButton.h"
#include "ui/labels/Spinner.h"

#include <QFileDialog>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
constexpr int padding = Theme::step * 2;
constexpr int buttonSize = Theme::step * 8;
} // namespace

Composer::Composer()
    : DynamicBackgroundView(Theme::Color::card, Theme::cardRadius + Theme::step), m_attachments(new PendingAttachments),
      m_input(new ChatInputView), m_voice(new VoiceInputButton({[this] { return m_input->toPlainText(); },
                                                                [this](const QString& text) {
                                                                    // setPlainText() replaces the whole text and leaves
                                                                    // the cursor at the start, so it has to be moved for
                                                                    // the user to continue after the dictated words.
                                                                    m_input->setPlainText(text);
                                                                    m_input->moveCursor(QTextCursor::End);
                                                                }})),
      m_send(new Button({}, Button::Kind::primary)), m_stop(new Button(QString())), m_spinner(new Spinner(20))
{
    auto* attach = new IconButton(Symbol::attach, qtTrId("chatExtra.attachFile"));
    attach->setFixedSize(buttonSize, buttonSize);
    attach->setToolTip(qtTrId("chat.attachFile"));
    connect(attach, &IconButton::clicked, this, &Composer::chooseFiles);

    m_send->setIcon(icon(Symbol::up));
    m_send->setFixedSize(buttonSize, buttonSize);
    m_send->setToolTip(qtTrId("chatExtra.sendTooltip"));
    m_send->setAccessibleName(qtTrId("chatExtra.send"));
    connect(m_send, &QPushButton::clicked, this, &Composer::send);
    m_stop->setIcon(icon(Symbol::stop));
    m_stop->setFixedSize(buttonSize, buttonSize);
    m_stop->setToolTip(qtTrId("chat.endAnswer"));
    m_stop->setAccessibleName(qtTrId("chat.endAnswer"));
    connect(m_stop, &QPushButton::clicked, this, &Composer::endRequested);
    connect(m_input, &ChatInputView::sendRequested, this, &Composer::send);
    connect(m_input, &ChatInputView::filesPasted, this, &Composer::attach);
    connect(m_input, &ChatInputView::picturePasted, m_attachments, &PendingAttachments::rejectPicture);
    connect(m_input, &QPlainTextEdit::textChanged, this, &Composer::showState);
    connect(m_input, &QPlainTextEdit::textChanged, this, &Composer::saveDraft);
    // The attachments also emit this when a file is added or removed, so the buttons and the draft
    // keep up with the row as well.
    connect(m_attachments, &PendingAttachments::isReadingChanged, this, &Composer::showState);
    connect(m_attachments, &PendingAttachments::isReadingChanged, this, &Composer::saveDraft);
    connect(m_input, &QPlainTextEdit::textChanged, m_voice, &VoiceInputButton::noticeEdit);
    connect(m_voice, &VoiceInputButton::listeningChanged, this, &Composer::showState);
    connect(m_voice, &VoiceInputButton::spoken, this, &Composer::send);

    auto* tools = new QHBoxLayout;
    tools->setSpacing(Theme::step);
    tools->addWidget(attach);
    tools->addWidget(new ModelPicker);
    tools->addStretch();
    tools->addWidget(m_voice);
    tools->addWidget(m_spinner);
    tools->addWidget(m_stop);
    tools->addWidget(m_send);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(padding, padding, padding, padding);
    layout->setSpacing(Theme::step);
    layout->addWidget(m_attachments);
    layout->addWidget(m_input);
    layout->addLayout(tools);
    setFocusProxy(m_input);
    showState();
    // The stored texts may be loaded already, or only later. The direct call below covers the
    // first case, and the signal the second.
    connect(&UnfinishedTexts::shared(), &SealedTable::changed, this, &Composer::restoreDraft);
    restoreDraft();
}

void Composer::setAnswering(bool isAnswering)
{
    m_isAnswering = isAnswering;
    showState();
}

void Composer::setPlaceholder(const QString& text)
{
    // Kept in a member because another text takes its place during dictation, and showState() has
    // to find it again afterwards.
    m_placeholder = text;
    m_input->setAccessibleName(text);
    showState();
}

void Composer::attach(const QStringList& paths)
{
    m_attachments->add(paths);
}

void Composer::putBack(const QString& question, const QList<ChatAttachment>& attachments)
{
    // Only text counts as a question that was started. Files already in the row stay there, and
    // the returned ones are added after them.
    if (hasText())
        return;
    m_input->insertPlainText(question);
    m_attachments->putBack(attachments);
}

void Composer::saveDraft()
{
    // Files that are still being read are missing from files(). Each one gets into the draft when
    // it's done, through isReadingChanged.
    UnfinishedTexts::shared().setDraft(UnfinishedTexts::Panel::chat, m_input->toPlainText(), m_attachments->files());
}

void Composer::restoreDraft()
{
    // The order matters: m_isRestored is only set once the texts are loaded, so earlier calls
    // don't use up the single attempt. Later changes of the table then can't bring an old draft
    // back into the field.
    if (!UnfinishedTexts::shared().isLoaded() || std::exchange(m_isRestored, true))
        return;
    // This has to be a copy. Inserting the text in putBack() triggers saveDraft() while the row
    // has no files yet, which overwrites the stored draft. The files are then added from this
    // copy, and saved again.
    const UnfinishedText draft = UnfinishedTexts::shared().draftWithFiles(UnfinishedTexts::Panel::chat);
    putBack(draft.text, draft.files);
}

bool Composer::hasText() const
{
    return !m_input->toPlainText().isEmpty();
}

void Composer::chooseFiles()
{
    auto* dialog = new QFileDialog(this, qtTrId("chatExtra.selectFiles"), QDir::homePath());
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setFileMode(QFileDialog::ExistingFiles);
    dialog->setLabelText(QFileDialog::Accept, qtTrId("chatExtra.attach"));
    connect(dialog, &QFileDialog::filesSelected, this, &Composer::attach);
    // Returns at once. The choice arrives through filesSelected, and the dialog deletes itself
    // when it closes, so no pointer to it is kept.
    dialog->open();
}

void Composer::send()
{
    const QString question = m_input->toPlainText().trimmed();
    // Enter and dictation come here without the send button, so its state doesn't protect against
    // sending too early. Files without any text aren't sent, either.
    if (question.isEmpty() || m_isAnswering || m_attachments->isReading())
        return;
    logLine(u"[Quorin-Action] sendButtonPressed: %1 characters"_s.arg(characterCount(question)));
    // take() saves the draft once per file, still with the text. Clearing the field afterwards
    // saves it a last time, now empty, so a sent question doesn't return at the next start. The
    // signal comes last, so that a receiver can call putBack() right away: it refuses while the
    // field has text.
    const QList<ChatAttachment> attachments = m_attachments->take();
    m_input->clear();
    Q_EMIT questionAsked(question, attachments);
}

void Composer::showState()
{
    // Reading files isn't considered here, because the send button is hidden then anyway.
    const bool canSend = !m_isAnswering && !m_input->toPlainText().trimmed().isEmpty();
    // If a focused button is hidden or disabled, Qt moves the focus to another one, and the user would press it by
    // typing. So move the focus to the field first.
    const QWidget* const focused = window()->focusWidget();
    if ((focused == m_stop && !m_isAnswering) || (focused == m_send && !canSend))
        m_input->setFocus();
    // Exactly one of the three is visible: stop during an answer, otherwise the spinner while
    // files are read, otherwise send. If both are going on, stop wins, so that the answer can
    // still be cancelled.
    m_stop->setVisible(m_isAnswering);
    m_spinner->setVisible(!m_isAnswering && m_attachments->isReading());
    m_send->setVisible(!m_isAnswering && !m_attachments->isReading());
    m_send->setEnabled(canSend);
    m_input->setPlaceholderText(m_voice->isListening() ? qtTrId("chat.listening") : m_placeholder);
}
