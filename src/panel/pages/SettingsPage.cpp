/*
 * Provides the building blocks that keep the settings pages alike. A page is a column of parts, a
 * group puts a header above its parts, and a section is a group whose rows share one card. The
 * spacing is wider between the parts of a page than within a group, which shows what belongs
 * together. For buttons, action() adds closing the popover to largeButton().
 */
#include "panel/pages/SettingsPage.h"

#include "panel/MenuBarPopover.h"
#include "ui/controls/HoverButton.h"
#include "ui/layout/Arrangement.h"
#include "ui/settings/DynamicSectionHeader.h"
#include "ui/settings/SettingsCard.h"

#include <QVBoxLayout>

QWidget* SettingsPage::page(const QList<QWidget*>& parts)
{
    return Arrangement::column(parts, Theme::step * 5);
}

QWidget* SettingsPage::section(const QString& header, const QList<QWidget*>& rows)
{
    return group(header, {card(rows)});
}

QWidget* SettingsPage::group(const QString& header, const QList<QWidget*>& parts)
{
    return Arrangement::column(QList<QWidget*>{new DynamicSectionHeader(header)} + parts, Theme::step * 2);
}

QWidget* SettingsPage::card(const QList<QWidget*>& rows)
{
    auto* card = new SettingsCard;
    for (QWidget* row : rows)
        card->addRow(row);
    return card;
}

QWidget* SettingsPage::sideBySide(const QList<QWidget*>& parts)
{
    auto* line = new QWidget;
    auto* row = new QHBoxLayout(line);
    row->setSpacing(Theme::step * 3);
    // The equal stretch shares out the free width evenly.
    for (QWidget* part : parts)
        row->addWidget(part, 1);
    return line;
}

QWidget* SettingsPage::text(const QString& text)
{
    return new Label(text, Theme::Text::body, Label::Tone::secondary);
}

// Only runs onClick and leaves the popover alone, so callers that need it closed should use
// action() or close it themselves.
QWidget* SettingsPage::largeButton(Symbol symbol, const QString& text, std::function<void()> onClick)
{
    auto* button = new HoverButton(text);
    button->setIcon(icon(symbol));
    button->setFixedHeight(Theme::step * 12);
    QObject::connect(button, &HoverButton::clicked, button, std::move(onClick));
    return button;
}

QWidget* SettingsPage::action(Symbol symbol, const QString& text, std::function<void()> open)
{
    return largeButton(symbol, text, [open = std::move(open)] {
        // The function is copied and not moved, because the button may be clicked again and the
        // callback must not depend on the button's own copy.
        MenuBarPopover::shared().closeAndOpen([open](const auto&) { open(); });
    });
}
