#include "ui/labels/Label.h"

#include <QStyle>

Label::Label(const QString& text, Theme::Text size, QWidget* parent)
    : Label(text, size, size == Theme::Text::caption ? Tone::secondary : Tone::normal, parent)
{
}

Label::Label(const QString& text, Theme::Text size, Tone tone, QWidget* parent) : QLabel(parent)
{
    setTextFormat(Qt::PlainText);
    setWordWrap(true);
    // A foreign name in a translated window stands where the window's own texts begin.
    setAlignment(QStyle::visualAlignment(layoutDirection(), Qt::AlignLeft) | Qt::AlignVCenter | Qt::AlignAbsolute);
    setFont(Theme::font(size));
    setTone(tone);
    setText(text);
}

void Label::setTone(Tone tone)
{
    // Roles, not colours: the palette changes with the appearance.
    switch (tone) {
    case Tone::normal:
        return setForegroundRole(QPalette::WindowText);
    case Tone::secondary:
        return setForegroundRole(QPalette::PlaceholderText);
    case Tone::accent:
        return setForegroundRole(QPalette::Link);
    case Tone::warning:
        return setForegroundRole(QPalette::LinkVisited); // free, since Qt marks no link as visited
    case Tone::danger:
        return setForegroundRole(QPalette::BrightText);
    }
}
