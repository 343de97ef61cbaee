/*
 * Shows a waiting label until text arrives, then the growing text, or a note in its place once an
 * action's block has begun.
 */
#include "chat/window/conversation/StreamingAnswer.h"

#include "actions/ActionPromptBuilder.h"
#include "chat/window/ChatText.h"
#include "ui/labels/WaitingLabel.h"
#include "ui/markdown/StreamingText.h"
#include "ui/markdown/views/TextSelection.h"

StreamingAnswer::StreamingAnswer(bool mayPropose)
    : m_mayPropose(mayPropose),
      m_waiting(new WaitingLabel({5s, 15s, 30s}, Theme::Text::body, WaitReason::Where::inChat)),
      m_text(new StreamingText(chatText, *new TextSelection(this)))
{
    m_column->addWidget(m_waiting);
    m_column->addWidget(m_text);
    m_text->hide();
    m_waiting->start(qtTrId("chatExtra.thinking"));
    connect(&m_announceTimer, &QTimer::timeout, this, [this] { m_text->setAccessibleName(m_text->text()); });
}

void StreamingAnswer::append(const QString& piece)
{
    // An empty piece must not end the waiting message.
    if (piece.isEmpty())
        return;
    m_text->append(piece);
    // Once set, the flag stays set, so the text remains hidden for all later pieces.
    if (m_mayPropose && !m_hasProposal && ActionPromptBuilder::hasStartedAction(m_text->text(), piece.size()))
        m_hasProposal = true;
    m_waiting->stop(m_hasProposal ? qtTrId("chatExtra.preparingAction") : QString());
    m_text->setVisible(!m_hasProposal);
    // A running timer isn't restarted, or steady pieces could postpone the update forever. Pieces
    // at 0, 0.4 and 0.9 seconds share one update at about 1 second.
    if (!m_announceTimer.isActive())
        m_announceTimer.start(1s);
}
