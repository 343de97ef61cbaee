/*
 * Shows a text in a scrolling area whose preferred height is limited. Each setCode() builds a new
 * content widget, measures it and stores the result in m_wantedHeight, from which sizeHint() tells
 * the surrounding layout how much room to give.
 */
#include "chat/explanation/CodePane.h"

#include "chat/explanation/PaneHeader.h"
#include "chat/window/conversation/FlowingWidget.h"
#include "ui/DynamicBackgroundView.h"
#include "ui/markdown/views/CodeText.h"
#include "ui/markdown/views/MarkdownText.h"
#include "ui/markdown/views/TextSelection.h"

#include <algorithm>
#include <QScrollArea>
#include <QVBoxLayout>

namespace {

// These limit the height of the scrolling part in setCode(), without the header.
constexpr int lowest = 80;
constexpr int highest = 150;
constexpr int padding = Theme::step * 2;

QWidget* viewOf(const QString& text, bool isProse, TextSelection& selection)
{
    if (isProse)
        return new FlowingWidget<MarkdownText>(text, MarkdownOptions(), selection);
    auto* code = new FlowingWidget<CodeText>(text, selection);
    // Let the pane scroll horizontally. The view's own scroll bar would be below its last line, and out of sight.
    code->setMinimumWidth(code->naturalWidth());
    return code;
}

} // namespace

CodePane::CodePane() : m_header(new PaneHeader(CopyButton::Format::text)), m_scrolling(new QScrollArea)
{
    m_scrolling->setWidgetResizable(true);
    m_scrolling->setFrameShape(QFrame::NoFrame);
    m_scrolling->setFocusPolicy(Qt::NoFocus);
    m_scrolling->setMinimumHeight(Theme::step * 10);
    m_scrolling->viewport()->setAutoFillBackground(false);

    auto* surface = new DynamicBackgroundView(Theme::Color::content, Theme::controlRadius);
    auto* surfaceLayout = new QVBoxLayout(surface);
    surfaceLayout->setContentsMargins(Theme::step, 2, 2, 2);
    surfaceLayout->addWidget(m_scrolling);

    auto* layout = new QVBoxLayout(this);
    layout->setSpacing(Theme::step);
    layout->addWidget(m_header);
    layout->addWidget(surface, 1);
}

void CodePane::setTitle(Symbol symbol, const QString& title)
{
    m_header->setTitle(symbol, title);
}

void CodePane::setCode(const QString& code, bool isProse)
{
    auto* content = new FlowingWidget;
    QWidget* const view = viewOf(code, isProse, *new TextSelection(content));
    auto* layout = new QVBoxLayout(content);
    layout->setContentsMargins(padding, padding, padding, padding);
    layout->addWidget(view);
    layout->addStretch();
    // The scroll area resizes its content to the viewport, but not below this minimum. So long
    // code lines lead to a horizontal scroll bar instead of being squeezed.
    content->setMinimumWidth(view->minimumWidth() + 2 * padding);
    // The scroll area takes ownership of the content and deletes the previous one. The layout must
    // exist before this call.
    m_scrolling->setWidget(content);
    // QScrollArea::setWidget() turns this on, so it must be turned off afterwards for the surface
    // to show through.
    content->setAutoFillBackground(false);

    // The pane may not have its final width yet, so the height is estimated from the window's
    // current width. It isn't measured again when the window is resized.
    const int width = std::max(content->minimumWidth(), window()->width() - Theme::step * 16);
    // A total of 30 becomes 80, 120 stays, and 200 becomes 150 with the rest reached by scrolling.
    m_wantedHeight = std::clamp(content->heightForWidth(width) + Theme::step * 4, lowest, highest);
    m_header->setContent(code);
    updateGeometry();
}

QSize CodePane::sizeHint() const
{
    // The single step is the layout's spacing between header and surface, so change both together.
    return {readableWidth, m_header->sizeHint().height() + Theme::step + m_wantedHeight};
}
