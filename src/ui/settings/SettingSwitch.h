#pragma once

#include "config/Setting.h"
#include "ui/controls/Switch.h"

/// Shows and changes a setting, and follows changes made elsewhere.
class SettingSwitch : public Switch
{
public:
    explicit SettingSwitch(Setting<bool>& setting)
    {
        const auto show = [this, &setting] { setChecked(setting()); };
        show();
        setting.whenChanged(this, show);
        connect(this, &Switch::toggled, this, [&setting](bool isOn) {
            if (isOn != setting()) // false if the switch is only following the setting
                setting.set(isOn);
        });
    }
};
