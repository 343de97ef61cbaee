/*
 * Shows a question as a bubble with a retry button beside it. The stored message is split into the
 * typed text and its file names, and the bubble's maximum width is derived from the wider of the
 * two. Notes about files go below and can widen the bubble further, also after construction
 * through showUnreadFiles().
 */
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
#include <QLocale>

namespace {

constexpr int padding = Theme::step * 4;

} // namespace

QuestionView::QuestionView(const ChatMessage& question)
    : m_bubble(new DynamicBackgroundView(Theme::Color::accentSoft, Theme::cardRadius + Theme::step)),
      m_column(new QVBoxLayout(m_bubble))
{
    const auto [typed, files] = ChatPrompt::parseStoredUserMessage(question.content);
    auto* text = new MarkdownText(typed, chatText, *new TextSelection(this));
    int width = text->naturalWidth();

    m_bubble->setHasBorder(false);
    m_column->setContentsMargins(padding, padding - Theme::step, padding, padding - Theme::step);
    m_column->addWidget(text);
    if (!files.isEmpty()) {
        auto* row = new QHBoxLayout;
        row->setSpacing(Theme::step + 2);
        for (const QString& file : files)
            row->addWidget(new AttachmentTag(file));
        row->addStretch();
        m_column->addLayout(row);
        width = std::max(width, row->sizeHint().width());
    }
    // Short questions are only as wide as their text. Long ones leave some space on the answers' side.
    m_bubble->setMaximumWidth(width + 2 * padding);
    // Notes may be added only once the maximum width is set, because addNote() starts from it and
    // never lowers it.
    if (ChatPrompt::lacksFileContents(question))
        addNote(qtTrId("chat.filesNotKept"));
    for (const ChatAttachment& file : question.attachments) {
        if (file.isCut)
            addNote(qtTrId("chat.fileIsCut").arg(file.name));
    }
    if (!question.unreadFiles.isEmpty())
        showUnreadFiles(question.unreadFiles);

    auto* retry = new IconButton(Symbol::refresh, qtTrId("common.retry"), Theme::Color::secondaryText);
    retry->setIconSize({16, 16});
    connect(retry, &IconButton::clicked, this, &QuestionView::retryRequested);

    auto* layout = new QHBoxLayout(this);
    layout->setSpacing(Theme::step);
    // The stretch takes the left side. A long question gets about four times its width, and a
    // short one stops at its maximum and leaves the rest to the stretch.
    layout->addStretch(1);
    layout->addWidget(retry, 0, Qt::AlignVCenter);
    layout->addWidget(m_bubble, 4);
}

void QuestionView::showUnreadFiles(const QStringList& files)
{
    // A later call replaces the earlier note. The first time, the pointer is null and nothing is
    // deleted.
    delete m_unreadFiles;
    m_unreadFiles = addNote(qtTrId("chat.filesUnread").arg(QLocale().createSeparatedList(files)));
}

Label* QuestionView::addNote(const QString& text)
{
    auto* note = new Label(text, Theme::Text::caption);
    m_column->addWidget(note);
    // Allows the note to fit on one line: a text 200 wide with a padding of 16 needs 200 + 1 + 32
    // = 233. A bubble that may already be wider keeps its limit.
    const int width = note->fontMetrics().horizontalAdvance(text) + 1 + 2 * padding;
    m_bubble->setMaximumWidth(std::max(m_bubble->maximumWidth(), width));
    return note;
}
