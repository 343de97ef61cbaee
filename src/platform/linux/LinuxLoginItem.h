#pragma once

#include "platform/LoginItem.h"

#include <QString>

/// An entry in the user's autostart folder, which works on all desktops.
class LinuxLoginItem : public LoginItem
{
public:
    LinuxLoginItem(QString entryPath, QString program)
        : m_entryPath(std::move(entryPath)), m_program(std::move(program))
    {
    }

    bool isEnabled() const override;
    void setEnabled(bool enabled) override;
    void renew() override;

private:
    QString m_entryPath;
    QString m_program;
};
