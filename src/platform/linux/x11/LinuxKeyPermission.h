/*
 * The obstacle is a translated text while `X11Keyboard` isn't available, and a null string
 * otherwise, determined anew on each call.
 */
#pragma once

#include "platform/KeyPermission.h"
#include "platform/linux/x11/X11Keyboard.h"

class LinuxKeyPermission : public KeyPermission
{
public:
    explicit LinuxKeyPermission(const X11Keyboard& keyboard) : m_keyboard(keyboard) {}

    QString obstacle() const override
    {
        return m_keyboard.isAvailable() ? QString() : qtTrId("keyPermission.noExtension");
    }

private:
    const X11Keyboard& m_keyboard;
};
