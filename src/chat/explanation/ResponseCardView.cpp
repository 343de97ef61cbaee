/*
 * Builds a card from a question, if there is one, and the answer's Markdown below it.
 */
#include "chat/explanation/ResponseCardView.h"

#include "ui/labels/Label.h"
#include "ui/markdown/MarkdownView.h"

#include <QVBoxLayout>

ResponseCardView::ResponseCardView(const QString& question, const ExplanationAnswer& answer)
    : FlowingWidget(Theme::Color::card)
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(Theme::step * 4, Theme::step * 3, Theme::step * 4, Theme::step * 3);
    if (!question.isEmpty()) {
        auto* label = new Label(qtTrId("explanation.question").arg(question), Theme::Text::caption);
        QFont font = label->font();
        font.setWeight(QFont::DemiBold);
        label->setFont(font);
        label->setAlignment(Qt::AlignTop);
        // Limits a long question to three lines, measured with the bold font set above: 48 pixels
        // for a line spacing of 16. Alignment to the top keeps its beginning visible.
        label->setMaximumHeight(3 * label->fontMetrics().lineSpacing());
        layout->addWidget(label);
    }
    layout->addWidget(new FlowingWidget<MarkdownView>(answer.explanation, MarkdownOptions()));
}
