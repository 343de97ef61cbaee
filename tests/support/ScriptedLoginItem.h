#pragma once

#include "base/Error.h"
#include "platform/LoginItem.h"

class ScriptedLoginItem : public LoginItem
{
public:
    bool enabled = false;
    bool refuses = false;

    bool isEnabled() const override { return enabled; }

    void setEnabled(bool wanted) override
    {
        if (refuses)
            throw Error(QStringLiteral("The desktop refuses."));
        enabled = wanted;
    }

    void renew() override {}
};
