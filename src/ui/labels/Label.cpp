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
    // Names in a right-to-left script still have to line up with the rest of the window.
    setAlignment(QStyle::visualAlignment(layoutDirection(), Qt::AlignLeft) | Qt::AlignVCenter | Qt::AlignAbsolute);
    setFont(Theme::font(size));
    setTone(tone);
    setText(text);
}

void Label::setTone(Tone tone)
{
    // Use palette roles instead of colors, because the palette changes with the appearance.
    switch (tone) {
    case Tone::normal:
        return setForegroundRole(QPalette::WindowText);
    case Tone::secondary:
        return setForegroundRole(QPalette::PlaceholderText);
    case Tone::accent:
        return setForegroundRole(QPalette::Link);
    case Tone::warning:
        return setForegroundRole(QPalette::LinkVisited); // this role is free, because Qt never marks links as visited
    case Tone::danger:
        return setForegroundRole(QPalette::BrightText);
    }
}
