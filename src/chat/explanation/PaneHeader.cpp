/*
 * Lines up a symbol, a title and a copy button, whose text is set separately from the title.
 */
#include "chat/explanation/PaneHeader.h"

#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"

#include <QHBoxLayout>

PaneHeader::PaneHeader(CopyButton::Format format)
    : m_symbol(new SymbolView(Symbol::code)), m_title(new Label({}, Theme::Text::heading)),
      m_copy(new CopyButton({}, CopyButton::Face::symbolAndText, format))
{
    m_title->setWordWrap(false);
    // The title's width hint is ignored, so a long title can't force the window to become wider.
    m_title->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    auto* layout = new QHBoxLayout(this);
    layout->addWidget(m_symbol);
    layout->addWidget(m_title, 1);
    layout->addWidget(m_copy);
}

void PaneHeader::setTitle(Symbol symbol, const QString& title)
{
    m_symbol->setSymbol(symbol, Theme::Color::iconTint);
    m_title->setText(title);
    // Tells a screen reader which pane this button copies.
    m_copy->setAccessibleDescription(title);
}

void PaneHeader::setContent(const QString& text)
{
    m_copy->setContent(text);
}
