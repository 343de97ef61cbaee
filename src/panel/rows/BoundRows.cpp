#include "panel/rows/BoundRows.h"

#include "ui/Switch.h"

SettingsRow* BoundRows::switchRow(Symbol icon, const QString& title, Setting<bool>& setting)
{
    auto* control = new Switch;
    const auto show = [control, &setting] { control->setChecked(setting()); };
    show();
    setting.whenChanged(control, show);
    QObject::connect(control, &Switch::clicked, control, [&setting](bool isOn) { setting.set(isOn); });
    return new SettingsRow(icon, title, control);
}
