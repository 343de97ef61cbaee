#pragma once

#include "ui/Symbol.h"

#include <functional>
#include <QWidget>

/// Building blocks for pages, so that the code of a page reads like the page.
namespace SettingsPage {

/// Arranges the parts from top to bottom.
QWidget* page(const QList<QWidget*>& parts);

/// Rows that belong together, below a heading.
QWidget* section(const QString& header, const QList<QWidget*>& rows);
QWidget* card(const QList<QWidget*>& rows);
/// Parts that don't need a card, below a heading.
QWidget* group(const QString& header, const QList<QWidget*>& parts);

/// Arranges the parts in a row, all with the same width.
QWidget* sideBySide(const QList<QWidget*>& parts);

QWidget* largeButton(Symbol symbol, const QString& text, std::function<void()> onClick);
/// A large button that closes the settings and opens something else.
QWidget* action(Symbol symbol, const QString& text, std::function<void()> open);

/// Explains the page, or the rows above, in a few sentences.
QWidget* text(const QString& text);

} // namespace SettingsPage
