#pragma once

#include <QWidget>

/// What pages are put together from, so that their code is a list that reads like the page.
namespace SettingsPage {

/// Parts from top to bottom.
QWidget* page(const QList<QWidget*>& parts);

/// Rows that belong together, under their name.
QWidget* section(const QString& header, const QList<QWidget*>& rows);
QWidget* card(const QList<QWidget*>& rows);

/// Tells in a few sentences what the page or the rows above are for.
QWidget* text(const QString& text);

} // namespace SettingsPage
