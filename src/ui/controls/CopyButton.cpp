/*
 * On a click, converts the text according to the format, copies it in a coroutine, and shows a
 * check mark for one second if that worked. The text is read at the click, so the latest
 * `setContent` counts.
 */
#include "ui/controls/CopyButton.h"

#include "ui/markdown/MarkdownForClipboard.h"
#include "ui/Symbol.h"

#include <QPointer>

CopyButton::CopyButton(const QString& text, Face face, Format format)
    : Button({}, Kind::tool), m_content(text), m_face(face), m_format(format)
{
    setFont(Theme::font(Theme::Text::caption));
    setIconSize({16, 16});
    setToolTip(qtTrId("common.copy"));
    // Without a visible text, a screen reader would have nothing to call the button.
    if (face == Face::symbol)
        setAccessibleName(toolTip());
    showCopied(false);
    connect(this, &CopyButton::clicked, this, [this] {
        start(copy(m_format == Format::markdown ? markdownForClipboard(m_content) : Pasteboard::ofText(m_content)),
              "copying a text");
    });
}

Task<> CopyButton::copy(Pasteboard::Contents contents)
{
    // The button can be deleted while the coroutine waits. The pointer is then null, and no member
    // may be touched, so it's checked after the wait.
    const QPointer<CopyButton> self(this);
    if (!co_await Pasteboard::shared().copyForUser(std::move(contents)) || !self)
        co_return;
    showCopied(true);
    callAfter(1s, this, [this] { showCopied(false); });
}

void CopyButton::showCopied(bool isCopied)
{
    if (m_face == Face::symbolAndText)
        setText(isCopied ? qtTrId("common.copied") : qtTrId("common.copy"));
    else
        setAccessibleDescription(isCopied ? qtTrId("common.copied") : QString());
    setIcon(isCopied ? ::icon(Symbol::checked, Theme::Color::accentText)
                     : ::icon(Symbol::copy, Theme::Color::secondaryText));
}
