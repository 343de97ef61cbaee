/*
 * Stands in for an answer while it arrives: a waiting line at first, then the text so far. If the
 * text turns into a proposed action, the waiting line comes back for good and the text is hidden,
 * but pieces are still collected, so that text() returns all of them.
 */
#include "chat/window/GrowingAnswer.h"

#include "actions/ActionPromptBuilder.h"
#include "base/Task.h"
#include "chat/window/ChatText.h"
#include "ui/Label.h"
#include "ui/markdown/StreamingText.h"

namespace {

struct Patience
{
    std::chrono::seconds after;
    const char* text;
};

constexpr Patience patience[] = {
    {0s, QT_TRID_NOOP("chatExtra.thinking")},
    {5s, QT_TRID_NOOP("loading.takingAWhile")},
    {15s, QT_TRID_NOOP("loading.stillWorking")},
    {30s, QT_TRID_NOOP("loading.almostThere")},
};

} // namespace

GrowingAnswer::GrowingAnswer(bool mayPropose, QWidget* parent)
    : AssistantRow(parent), m_mayPropose(mayPropose),
      m_waiting(new Label({}, Theme::Text::body, Label::Tone::secondary)), m_text(new StreamingText(chatText))
{
    m_column->addWidget(m_waiting);
    m_column->addWidget(m_text);
    m_text->hide();
    for (const auto& [after, text] : patience)
        QTimer::singleShot(after, m_waiting, [this, text] {
            // Timers keep firing after pieces have arrived. If an action begins after 10 s, the
            // ones for 15 s and 30 s must not replace its message.
            if (!m_proposes)
                m_waiting->setText(qtTrId(text));
        });
}

void GrowingAnswer::append(const QString& piece)
{
    if (piece.isEmpty())
        return;
    m_text->append(piece);
    // Checked only until the first hit, because m_proposes never goes back to false.
    if (m_mayPropose && !m_proposes && ActionPromptBuilder::hasBegunAction(m_text->text(), piece.size())) {
        m_proposes = true;
        m_waiting->setText(qtTrId("chatExtra.preparingAction"));
    }
    m_waiting->setVisible(m_proposes);
    m_text->setVisible(!m_proposes);
}

QString GrowingAnswer::text() const
{
    return m_text->text();
}
