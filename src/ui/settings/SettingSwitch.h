#pragma once

#include "config/Setting.h"
#include "ui/controls/Switch.h"

/// Shows a setting, changes it, and follows its changes from elsewhere.
class SettingSwitch : public Switch
{
public:
    explicit SettingSwitch(Setting<bool>& setting)
    {
        const auto show = [this, &setting] { setChecked(setting()); };
        show();
        setting.whenChanged(this, show);
        connect(this, &Switch::toggled, this, [&setting](bool isOn) {
            if (isOn != setting()) // it doesn't only follow
                setting.set(isOn);
        });
    }
};
