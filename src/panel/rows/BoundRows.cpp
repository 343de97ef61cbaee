/*
 * Ties a row to a boolean setting, either as a switch that edits it or as one enabled only while
 * it's on.
 */
#include "panel/rows/BoundRows.h"

#include "ui/settings/SettingSwitch.h"

SettingsRow* BoundRows::switchRow(Symbol icon, const QString& title, Setting<bool>& setting)
{
    return new SettingsRow(icon, title, new SettingSwitch(setting));
}

QWidget* BoundRows::enabledBy(const Setting<bool>& isOn, QWidget* row)
{
    const auto updateEnabled = [row, &isOn] { row->setEnabled(isOn()); };
    updateEnabled();
    isOn.whenChanged(row, updateEnabled);
    return row;
}
