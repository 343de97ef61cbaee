#include "panel/rows/BoundRows.h"

#include "ui/SettingSwitch.h"

SettingsRow* BoundRows::switchRow(Symbol icon, const QString& title, Setting<bool>& setting)
{
    return new SettingsRow(icon, title, new SettingSwitch(setting));
}
