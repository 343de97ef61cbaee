#pragma once

#include "ui/Symbol.h"

#include <functional>
#include <QWidget>

/// What pages are put together from, so that their code is a list that reads like the page.
namespace SettingsPage {

/// Parts from top to bottom.
QWidget* page(const QList<QWidget*>& parts);

/// Rows that belong together, under their name.
QWidget* section(const QString& header, const QList<QWidget*>& rows);
QWidget* card(const QList<QWidget*>& rows);
/// Parts that need no card, under their name.
QWidget* group(const QString& header, const QList<QWidget*>& parts);

/// Parts of equal width in one line.
QWidget* sideBySide(const QList<QWidget*>& parts);

QWidget* largeButton(Symbol symbol, const QString& text, std::function<void()> clicked);
/// A large button that closes the settings and opens something else.
QWidget* action(Symbol symbol, const QString& text, std::function<void()> open);

/// Tells in a few sentences what the page or the rows above are for.
QWidget* text(const QString& text);

} // namespace SettingsPage
