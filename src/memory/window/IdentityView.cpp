/*
 * Lays out a form with two text fields, one for the casual name and one for the formal name. A
 * field shows its stored setting, follows later changes to it, and hands an edit to the settings
 * when editing ends.
 */
#include "memory/window/IdentityView.h"

#include "config/Settings.h"
#include "ui/labels/FieldLabel.h"
#include "ui/labels/SymbolView.h"
#include "ui/settings/DynamicSectionHeader.h"

#include <QFormLayout>
#include <QLineEdit>

namespace {
void addName(QFormLayout& form, const QString& title, const QString& placeholder, const Setting<QString>& name,
             bool (Settings::*update)(const QString&))
{
    auto* field = new QLineEdit;
    field->setPlaceholderText(placeholder);
    field->setAccessibleName(title);
    field->setMaximumWidth(Theme::step * 60);
    // Captures `name` by reference, and the connections below keep using it after this function
    // returns, so the setting must outlive the field.
    const auto showStored = [field, &name] {
        field->setText(name());
        field->setCursorPosition(0); // shows the beginning of a long name
    };
    showStored();
    name.whenChanged(field, showStored);
    // If the update method returns false, the stored name replaces what was typed, so the field
    // doesn't keep showing a name that wasn't accepted.
    QObject::connect(field, &QLineEdit::editingFinished, field, [field, update, showStored] {
        if (!(Settings::shared().*update)(field->text()))
            showStored();
    });
    form.addRow(new FieldLabel(title, field), field);
}
} // namespace

IdentityView::IdentityView()
{
    auto* heading = new QHBoxLayout;
    heading->setSpacing(Theme::step * 2);
    heading->addWidget(new SymbolView(Symbol::person));
    heading->addWidget(new DynamicSectionHeader(qtTrId("memory.identity")), 1);

    auto* form = new QFormLayout(this);
    form->setHorizontalSpacing(Theme::step * 3);
    form->addRow(heading);
    addName(*form, qtTrId("settings.identity.casual"), qtTrId("settings.identity.casualPlaceholder"),
            Settings::shared().casualName, &Settings::updateCasualName);
    addName(*form, qtTrId("settings.identity.formal"), qtTrId("settings.identity.formalPlaceholder"),
            Settings::shared().formalName, &Settings::updateFormalName);
}
