#include "chat/window/conversation/QuestionView.h"

#include "chat/ChatPrompt.h"
#include "chat/window/AttachmentTag.h"
#include "chat/window/ChatText.h"
#include "ui/controls/IconButton.h"
#include "ui/DynamicBackgroundView.h"
#include "ui/markdown/views/MarkdownText.h"
#include "ui/markdown/views/TextSelection.h"

#include <QHBoxLayout>

using namespace Qt::StringLiterals;

namespace {

constexpr int padding = Theme::step * 4;

/// The text as it was typed, set like the answers.
class QuestionText : public MarkdownText
{
public:
    QuestionText(const QString& text, TextSelection& selection)
        : MarkdownText({{.kind = MarkdownBlock::Kind::paragraph, .text = {{text, {}}}}}, chatText, selection)
    {
    }

    /// Of its longest line.
    int naturalWidth()
    {
        document().setTextWidth(-1);
        return qCeil(document().idealWidth()) + 1;
    }
};

} // namespace

QuestionView::QuestionView(const QString& content, QWidget* parent) : QWidget(parent)
{
    const auto [question, files] = ChatPrompt::parseStoredUserMessage(content);
    auto* text = new QuestionText(question, *new TextSelection(this));
    int width = text->naturalWidth();

    auto* bubble = new DynamicBackgroundView(Theme::Color::accentSoft, Theme::cardRadius + Theme::step);
    bubble->setHasBorder(false);
    auto* column = new QVBoxLayout(bubble);
    column->setContentsMargins(padding, padding - Theme::step, padding, padding - Theme::step);
    column->setSpacing(Theme::step * 2);
    column->addWidget(text);
    if (!files.isEmpty()) {
        auto* row = new QHBoxLayout;
        row->setSpacing(Theme::step + 2);
        for (const QString& file : files)
            row->addWidget(new AttachmentTag(file));
        row->addStretch();
        column->addLayout(row);
        width = std::max(width, row->sizeHint().width());
    }
    // Short questions are as wide as they are; long ones leave the conversation's near side free.
    bubble->setMaximumWidth(width + 2 * padding);

    auto* retry = new IconButton(Symbol::refresh, qtTrId("common.retry"), Theme::Color::secondaryText);
    retry->setIconSize({16, 16});
    connect(retry, &QToolButton::clicked, this, [this, question] { Q_EMIT retryWanted(question); });

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(Theme::step);
    layout->addStretch(1);
    layout->addWidget(retry, 0, Qt::AlignVCenter);
    layout->addWidget(bubble, 4);
}
