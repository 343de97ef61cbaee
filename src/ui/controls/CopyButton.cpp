#include "ui/controls/CopyButton.h"

#include "platform/Pasteboard.h"
#include "ui/Symbol.h"

#include <QPointer>

CopyButton::CopyButton(const QString& text, QWidget* parent) : QToolButton(parent), m_content(text)
{
    setFont(Theme::font(Theme::Text::caption));
    setIconSize({16, 16});
    setToolTip(qtTrId("common.copy"));
    showCopied(false);
    connect(this, &QToolButton::clicked, this, [this] { start(copy(m_content), "copying a text"); });
}

Task<> CopyButton::copy(QString text)
{
    const QPointer<CopyButton> self(this);
    if (!co_await Pasteboard::shared().copyForUser(text) || !self)
        co_return;
    showCopied(true);
    callAfter(1s, this, [this] { showCopied(false); });
}

void CopyButton::showCopied(bool isCopied)
{
    setText(isCopied ? qtTrId("common.copied") : qtTrId("common.copy"));
    setIcon(isCopied ? ::icon(Symbol::checked, Theme::Color::accentText)
                     : ::icon(Symbol::copy, Theme::Color::secondaryText));
}
