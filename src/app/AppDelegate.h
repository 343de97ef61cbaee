#pragma once

#include "app/DesktopSession.h"
#include "app/TerminationSignals.h"
#include "base/Task.h"
#include "dictation/AudioManager.h"

/// Composes everything, starts it and ends it.
class AppDelegate : public QObject
{
    Q_OBJECT

public:
    /// Without a tray, a start by the user opens the settings, and one by the login doesn't.
    void startUp(bool isLogin);

    /// The one way to end the program: writes what is pending, then leaves the event loop. Nothing listens to
    /// `aboutToQuit`: an area with something to finish adds its line here.
    Task<> shutDown();

Q_SIGNALS:
    /// The shut-down has begun, and may take seconds.
    void ending();

private:
    void checkKeyboard();
    void startAtLoginFromTheFirstRunOn();
    /// False when they stay closed.
    bool showSettingsAtStart(bool isLogin);
    void startNetwork(bool areSettingsShown);
    void startActions();
    Task<> checkAIService(bool areSettingsShown);
    static void flushStores();
    /// Before a logout, also ends what was ordered.
    static void saveSession();

    TerminationSignals m_terminationSignals;
    DesktopSession m_session;
    std::unique_ptr<AudioManager> m_audioManager;
    bool m_isEnding = false;
};
