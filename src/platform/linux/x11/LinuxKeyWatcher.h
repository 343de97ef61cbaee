/*
 * Combines the current state of the keyboard with the activity recorded in windows. Questions
 * about a single window go through `activityIn`, so that they take the latest input into account.
 */
#pragma once

#include "platform/KeyWatcher.h"
#include "platform/linux/activity/X11Activity.h"
#include "platform/linux/x11/X11Keyboard.h"

class LinuxKeyWatcher : public KeyWatcher
{
public:
    explicit LinuxKeyWatcher(X11Keyboard& keyboard);

    bool isAvailable() const override { return m_keyboard.isAvailable(); }
    bool hasKey(const QString& name) override;
    bool setHoldKey(const QString& name) override;
    QString chordName(Chord chord) const override;
    TimePoint lastTyped() override { return m_keyboard.lastTyped(); }
    TimePoint lastMoveIn(const Application& window) override { return activityIn(window).lastMove; }
    TimePoint lastMoveAround(const Application& application) override;
    TimePoint lastInputIn(const Application& window) override { return activityIn(window).lastInput(window); }
    TextEnd textBefore(const Application& window) override { return activityIn(window).textBefore(window); }
    bool isKeyboardTaken(quint32 window) override;

protected:
    X11Activity m_activity;

private:
    WindowActivity activityIn(const Application& window);
    void updateHeldKeys();
    void noteKey(quint8 key);
    void reportOtherKey();

    /* Not owned, so it must outlive this object. */
    X11Keyboard& m_keyboard;
    QString m_holdKeyName;
    /* Stays without a symbol until `setHoldKey` gets a name that the keyboard has. */
    xcb_keysym_t m_holdKey = XCB_NO_SYMBOL;
    /* The latest state for which `changed` was queued, which receivers may not have got yet. */
    HeldKeys m_heldKeys;
};
