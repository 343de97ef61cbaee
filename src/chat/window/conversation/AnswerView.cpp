/*
 * Builds the row of a finished answer: an icon beside a column that the base class creates and the
 * derived class fills. The column gets the cleaned text, optional extras that depend on the
 * message, and a footer whose time can be refreshed later without building the row again.
 */
#include "chat/window/conversation/AnswerView.h"

#include "chat/window/ChatText.h"
#include "ui/controls/Button.h"
#include "ui/controls/CopyButton.h"
#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"
#include "ui/markdown/CleanAIResponse.h"
#include "ui/markdown/MarkdownView.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
// Expects local time, because the date is compared with the local current date. At 14:05 today the
// result is just the clock; the same time yesterday gets the date in front.
QString timeText(const QDateTime& time)
{
    const QString clock = QLocale().toString(time.time(), QLocale::ShortFormat);
    if (time.date() == QDate::currentDate())
        return clock;
    return QLocale().toString(time.date(), QLocale::ShortFormat) + u' ' + clock;
}

} // namespace

AssistantRow::AssistantRow() : m_column(new QVBoxLayout)
{
    m_column->setSpacing(Theme::step * 2);
    auto* layout = new QHBoxLayout(this);
    layout->setSpacing(Theme::step * 3);
    layout->addWidget(new SymbolView(Symbol::assistant, 20, Theme::Color::iconTint), 0, Qt::AlignTop);
    layout->addLayout(m_column, 1);
}

AnswerView::AnswerView(const ChatMessage& answer)
    : m_modelName(answer.modelName), m_time(answer.timestamp), m_about(new Label({}, Theme::Text::caption))
{
    // The same cleaned text is shown and copied.
    const QString text = cleanAIResponse(answer.content);
    m_column->addWidget(new FlowingWidget<MarkdownView>(text, chatText));
    if (answer.lacksKnowledge)
        m_column->addWidget(new Label(qtTrId("aiService.withoutNotes"), Theme::Text::caption));
    if (!answer.requestToSetUp.isEmpty()) {
        auto* setUp = new Button(qtTrId("chat.setUpActions"));
        // The request is captured by value, because `answer` may be gone by the time of the click.
        connect(setUp, &Button::clicked, this,
                [this, request = answer.requestToSetUp] { Q_EMIT setupRequested(request); });
        m_column->addWidget(setUp, 0, Qt::AlignLeft);
    }
    auto* footer = new QHBoxLayout;
    footer->setSpacing(Theme::step);
    updateTime();
    footer->addWidget(m_about);
    footer->addWidget(new CopyButton(text, CopyButton::Face::symbol, CopyButton::Format::markdown));
    footer->addStretch();
    m_column->addLayout(footer);
}

void AnswerView::updateTime()
{
    const QString time = timeText(m_time.toLocalTime());
    // Without a model name, the separator is left out too.
    m_about->setText(m_modelName.isEmpty() ? time : m_modelName + u" · "_s + time);
}
