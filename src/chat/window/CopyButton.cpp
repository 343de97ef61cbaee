/*
 * Puts a fixed text on the clipboard when clicked, and confirms success with a check mark for one
 * second.
 */
#include "chat/window/CopyButton.h"

#include "platform/Pasteboard.h"
#include "ui/Symbol.h"

#include <QPointer>

CopyButton::CopyButton(const QString& text, QWidget* parent) : QToolButton(parent)
{
    setIconSize({16, 16});
    setFixedSize(Theme::step * 7, Theme::step * 7);
    showCopied(false);
    setToolTip(qtTrId("common.copy"));
    setAccessibleName(qtTrId("common.copy"));
    connect(this, &QToolButton::clicked, this, [this, text] { start(copy(text), "copying an answer"); });
}

Task<> CopyButton::copy(QString text)
{
    // The button can be deleted while the clipboard is awaited, so `self` has to be checked before
    // any member is used again.
    const QPointer<CopyButton> self(this);
    if (!co_await Pasteboard::shared().setText(text) || !self)
        co_return;
    showCopied(true);
    QTimer::singleShot(1s, this, [this] { showCopied(false); });
}

void CopyButton::showCopied(bool isCopied)
{
    // The `::` is needed because QToolButton's own `icon()` hides the global function.
    setIcon(isCopied ? ::icon(Symbol::checked, Theme::Color::accentText)
                     : ::icon(Symbol::copy, Theme::Color::secondaryText));
}
