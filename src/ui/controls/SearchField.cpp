/*
 * Sets up a search field whose placeholder is also its accessible name, with a symbol at the
 * leading edge.
 */
#include "ui/controls/SearchField.h"

#include "ui/Symbol.h"

SearchField::SearchField(const QString& placeholder)
{
    setPlaceholderText(placeholder);
    setAccessibleName(placeholder);
    setClearButtonEnabled(true);
    addAction(icon(Symbol::search, Theme::Color::secondaryText), LeadingPosition);
}
