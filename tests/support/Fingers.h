#pragma once

#include "platform/linux/x11/X11Connection.h"

/// Holds keys of the X server's own keyboard, which look like those of a person: what a program presses through the
/// XTEST extension doesn't let them go.
class Fingers
{
public:
    Fingers();
    ~Fingers();

    /// By their names in X11, such as "Control_R".
    void press(std::initializer_list<const char*> keys);
    void press(quint8 key);
    /// Presses one more and lets it go again.
    void tap(const char* key);
    void release();

    /// The number of that keyboard.
    quint8 keyboard() const { return m_keyboard; }

private:
    void send(quint8 key, bool isPressed);

    X11Connection m_server;
    quint8 m_firstEvent = 0;
    quint8 m_keyboard = 0;
    QList<quint8> m_pressed;
};
