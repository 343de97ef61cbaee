#pragma once

#include "app/DesktopSession.h"
#include "app/TerminationSignals.h"
#include "base/Task.h"
#include "dictation/AudioManager.h"
#include "platform/NetworkWatcher.h"

#include <QTimer>

/// Creates, connects, starts, and shuts down all parts of Quorin.
class AppDelegate : public QObject
{
    Q_OBJECT

public:
    /// Starts all parts, and opens the settings. If Quorin was started automatically at login, it only opens them the
    /// first time.
    void startUp(bool isLogin);

    /// The only way to quit: finishes pending work, then leaves the event loop. Nothing uses `aboutToQuit`. If a part
    /// of Quorin has something to finish, add a line here.
    Task<> shutDown();

Q_SIGNALS:
    /// Quorin has started to quit, which may take seconds.
    void ending();

private:
    /// Quits Quorin. If text would be lost, asks the user first.
    Task<> quit();
    void reportKeyboardProblem();
    void setUpLoginItem();
    /// Returns false if the settings stay closed.
    bool showSettingsAtStart(bool isLogin);
    void startNetwork(bool areSettingsShown);
    void startActions();
    Task<> checkAIService(bool areSettingsShown);
    /// Saves the text in Quorin's windows every two seconds while the user is working there, so that a crash doesn't
    /// lose it.
    void saveTextWhileTyping();
    static void flushStores();
    /// Saves everything, and waits for running actions, because the user may be about to log out.
    void saveSession();

    TerminationSignals m_terminationSignals;
    DesktopSession m_session;
    NetworkWatcher m_network;
    std::unique_ptr<AudioManager> m_audioManager;
    std::unique_ptr<QTimer> m_textSaveTimer; ///< active while one of Quorin's windows has the keyboard focus
    bool m_isEnding = false;
};
