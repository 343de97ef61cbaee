#pragma once

#include "platform/linux/x11/X11Connection.h"

/// Holds keys of the X server's own keyboard, as if a person did. Keys that a program releases through the XTEST
/// extension stay pressed here.
class Fingers
{
public:
    Fingers();
    ~Fingers();

    /// Presses keys by their X11 names, such as "Control_R".
    void press(std::initializer_list<const char*> keys);
    void press(quint8 key);
    /// Presses another key and releases it again.
    void tap(const char* key);
    void release();

    /// The keyboard's device number.
    quint8 keyboard() const { return m_keyboard; }

private:
    void send(quint8 key, bool isPressed);

    X11Connection m_server;
    quint8 m_firstEvent = 0;
    quint8 m_keyboard = 0;
    QList<quint8> m_pressed;
};
