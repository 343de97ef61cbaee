#include "chat/window/GrowingAnswer.h"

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

GrowingAnswer::GrowingAnswer(QWidget* parent)
    : AssistantRow(parent), m_waiting(new Label({}, Theme::Text::body, Label::Tone::secondary)),
      m_text(new StreamingText(chatText))
{
    m_column->addWidget(m_waiting);
    m_column->addWidget(m_text);
    m_text->hide();
    for (const auto& [after, text] : patience)
        QTimer::singleShot(after, m_waiting, [this, text] { m_waiting->setText(qtTrId(text)); });
}

void GrowingAnswer::append(const QString& piece)
{
    if (piece.isEmpty())
        return;
    m_waiting->hide();
    m_text->show();
    m_text->append(piece);
}

QString GrowingAnswer::text() const
{
    return m_text->text();
}
