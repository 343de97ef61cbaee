/*
 * Shows an answer beside the assistant's symbol, above a footer with the model, the time and a
 * copy button. The base class builds the symbol and an empty column, which the derived class
 * fills.
 */
#include "chat/window/AnswerView.h"

#include "chat/window/ChatText.h"
#include "chat/window/CopyButton.h"
#include "ui/Label.h"
#include "ui/markdown/MarkdownView.h"
#include "ui/SymbolView.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
// Expects local time, because it compares the date with the local one. An answer from today gets
// only the clock, such as 14:05, and any other has the date in front.
QString timeText(const QDateTime& time)
{
    const QString clock = QLocale().toString(time.time(), QLocale::ShortFormat);
    if (time.date() == QDate::currentDate())
        return clock;
    return QLocale().toString(time.date(), QLocale::ShortFormat) + u' ' + clock;
}
} // namespace

AssistantRow::AssistantRow(QWidget* parent) : QWidget(parent), m_column(new QVBoxLayout)
{
    m_column->setSpacing(Theme::step * 2);
    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(Theme::step * 3);
    layout->addWidget(new SymbolView(Symbol::assistant, 20, Theme::Color::iconTint), 0, Qt::AlignTop);
    layout->addLayout(m_column, 1);
}

AnswerView::AnswerView(const ChatMessage& answer, QWidget* parent) : AssistantRow(parent)
{
    QStringList about{timeText(answer.timestamp.toLocalTime())};
    // Without a model name, the footer shows only the time, with no separator.
    if (!answer.modelName.isEmpty())
        about.prepend(answer.modelName);
    auto* footer = new QHBoxLayout;
    footer->setSpacing(Theme::step);
    footer->addWidget(new Label(about.join(u" · "_s), Theme::Text::caption));
    footer->addWidget(new CopyButton(answer.content));
    footer->addStretch();
    m_column->addWidget(new MarkdownView(answer.content, chatText));
    m_column->addLayout(footer);
}
