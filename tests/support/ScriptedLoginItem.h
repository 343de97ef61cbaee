/*
 * Keeps the login setting in a field that a test can read or preset.
 */
#pragma once

#include "base/Error.h"
#include "platform/LoginItem.h"

class ScriptedLoginItem : public LoginItem
{
public:
    bool isOn = false;
    bool refusesChanges = false;

    bool isEnabled() const override { return isOn; }

    void setEnabled(bool enabled) override
    {
        /* Throws before the assignment, so `isEnabled` still gives the old state after a refusal. */
        if (refusesChanges)
            throw Error(QStringLiteral("The desktop refuses."));
        isOn = enabled;
    }

    void renew() override {}
};
