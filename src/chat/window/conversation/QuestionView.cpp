#include "chat/window/conversation/QuestionView.h"

#include "chat/ChatPrompt.h"
#include "chat/window/AttachmentTag.h"
#include "chat/window/ChatText.h"
#include "ui/controls/IconButton.h"
#include "ui/DynamicBackgroundView.h"
#include "ui/labels/Label.h"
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

QuestionView::QuestionView(const ChatMessage& question, QWidget* parent) : QWidget(parent)
{
    const auto [words, files] = ChatPrompt::parseStoredUserMessage(question.content);
    auto* text = new QuestionText(words, *new TextSelection(this));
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
    if (ChatPrompt::hasLostFiles(question)) {
        auto* note = new Label(qtTrId("chat.filesNotKept"), Theme::Text::caption);
        column->addWidget(note);
        width = std::max(width, note->fontMetrics().horizontalAdvance(note->text()) + 1);
    }
    // Short questions are as wide as they are; long ones leave the conversation's near side free.
    bubble->setMaximumWidth(width + 2 * padding);

    auto* retry = new IconButton(Symbol::refresh, qtTrId("common.retry"), Theme::Color::secondaryText);
    retry->setIconSize({16, 16});
    connect(retry, &IconButton::clicked, this, &QuestionView::retryWanted);

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(Theme::step);
    layout->addStretch(1);
    layout->addWidget(retry, 0, Qt::AlignVCenter);
    layout->addWidget(bubble, 4);
}
