#include "chat/window/AnswerView.h"

#include "chat/window/CopyButton.h"
#include "ui/Label.h"
#include "ui/markdown/MarkdownView.h"
#include "ui/SymbolView.h"

#include <QLocale>

using namespace Qt::StringLiterals;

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
    const QString time = QLocale().toString(answer.timestamp.toLocalTime(), QLocale::ShortFormat);
    const QString about = answer.modelName.isEmpty() ? time : answer.modelName + u" · "_s + time;
    auto* footer = new QHBoxLayout;
    footer->setSpacing(Theme::step);
    footer->addWidget(new CopyButton(answer.content));
    footer->addWidget(new Label(about, Theme::Text::caption), 1);
    m_column->addWidget(new MarkdownView(answer.content));
    m_column->addLayout(footer);
}
