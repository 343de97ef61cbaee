#include "clipboard/window/ClipboardPreview.h"

#include "base/text/Text.h"
#include "ui/controls/PasteableTextView.h"

#include <QScreen>
#include <QVBoxLayout>

namespace {
/// In characters. Laying out megabytes would freeze the panel for seconds.
constexpr qsizetype maxTextLength = 50'000;
} // namespace

ClipboardPreview::ClipboardPreview(QWidget* panel)
    : DynamicBackgroundView(Theme::Color::popup), m_text(new PasteableTextView)
{
    setParent(panel, Qt::ToolTip);
    setFixedSize(400, 250);
    m_text->setReadOnly(true);
    m_text->setFrameShape(QFrame::NoFrame);
    m_text->setFocusPolicy(Qt::NoFocus);
    m_text->viewport()->setAutoFillBackground(false);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step, Theme::step, Theme::step, Theme::step);
    column->addWidget(m_text);
}

void ClipboardPreview::showNextTo(const QRect& row, const ClipboardItem& item)
{
    if (std::exchange(m_shownItemId, item.id) != item.id) {
        const QString text = firstCharacters(item.content, maxTextLength);
        const bool isCode = item.contentType == ClipboardContentType::code;
        m_text->setFont(Theme::font(isCode ? Theme::Text::monospaced : Theme::Text::body));
        m_text->setPlainText(text);
        if (text.size() < item.content.size())
            m_text->appendPlainText(u'\n' + qtTrId("clipboardHistory.previewCut"));
        m_text->moveCursor(QTextCursor::Start);
    }
    const QRect room = parentWidget()->screen()->availableGeometry();
    move(std::min(parentWidget()->geometry().right() + Theme::step * 2, room.right() - width()),
         std::max(room.top(), std::min(row.center().y() - height() / 2, room.bottom() - height())));
    show();
}

void ClipboardPreview::copySelection()
{
    m_text->copy();
}
