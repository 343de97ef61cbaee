#include "ui/settings/SettingsRow.h"

#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"

#include <QAbstractButton>
#include <QHBoxLayout>

SettingsRow::SettingsRow(Symbol icon, const QString& title, QWidget* control)
{
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(Theme::step * 4, Theme::step * 2, Theme::step * 4, Theme::step * 2);
    row->setSpacing(Theme::step * 3);
    row->addWidget(new SymbolView(icon));
    row->addWidget(new Label(title), 1);
    row->addWidget(control);
    setMinimumHeight(Theme::step * 12);

    const auto* button = qobject_cast<const QAbstractButton*>(control);
    if (control->accessibleName().isEmpty() && (!button || button->text().isEmpty()))
        control->setAccessibleName(title);
    // For a combo box, screen readers read out the value instead of the name. If a label were its buddy, they would
    // leave out the value.
    control->setAccessibleDescription(title);
}
