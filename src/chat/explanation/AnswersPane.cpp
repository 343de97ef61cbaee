/*
 * Shows a session's answers as a column of cards below a header. Call begin() before the first
 * add(), because it creates the column and its layout. The scroll position depends on
 * m_staysAtEnd, which add() sets and the scroll bar's signals read or clear.
 */
#include "chat/explanation/AnswersPane.h"

#include "chat/explanation/PaneHeader.h"
#include "chat/explanation/ResponseCardView.h"
#include "ui/layout/ScrollView.h"

#include <QScrollBar>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

AnswersPane::AnswersPane() : m_header(new PaneHeader(CopyButton::Format::markdown)), m_scrolling(new ScrollView)
{
    m_scrolling->setFocusPolicy(Qt::NoFocus);
    m_scrolling->reserveScrollBar();
    m_header->setContentsMargins(0, 0, scrollBarWidth(), 0);
    m_scrolling->setMinimumHeight(Theme::step * 20);
    QScrollBar* const bar = m_scrolling->verticalScrollBar();
    // This signal comes from the user's scrolling, not from setValue(), so only the user can end
    // the automatic scrolling.
    connect(bar, &QScrollBar::actionTriggered, this, [this] { m_staysAtEnd = false; });
    // A new card changes the range only when it's laid out, so add() itself couldn't scroll to the
    // right place.
    connect(bar, &QScrollBar::rangeChanged, this, [this, bar] {
        if (m_staysAtEnd)
            bar->setValue(bar->maximum());
    });

    auto* layout = new QVBoxLayout(this);
    layout->setSpacing(Theme::step);
    layout->addWidget(m_header);
    layout->addWidget(m_scrolling, 1);
}

int AnswersPane::scrollBarWidth() const
{
    return m_scrolling->verticalScrollBar()->sizeHint().width();
}

void AnswersPane::begin(const QString& title)
{
    m_header->setTitle(Symbol::chat, title);
    m_allExplanations.clear();
    m_staysAtEnd = false;
    auto* column = new FlowingWidget;
    m_cards = new QVBoxLayout(column);
    m_cards->setSpacing(Theme::step * 3);
    m_cards->addStretch();
    m_scrolling->setWidget(column);
}

void AnswersPane::add(const QString& question, const ExplanationAnswer& answer)
{
    // Decide this before the list grows: it's false for the first card and true from the second
    // on.
    m_staysAtEnd = !m_allExplanations.isEmpty();
    auto* card = new ResponseCardView(question, answer);
    // Otherwise, a long text would first be laid out for a new widget's default width, which takes time.
    const int width = m_scrolling->viewport()->width();
    card->resize(width, card->heightForWidth(width));
    // The number of explanations is also the index of the stretch. With two cards, the third is
    // inserted at 2, which keeps the stretch last.
    m_cards->insertWidget(int(m_allExplanations.size()), card);
    m_allExplanations.append(answer.explanation);
    m_header->setContent(m_allExplanations.join(u"\n\n---\n\n"_s));
}
