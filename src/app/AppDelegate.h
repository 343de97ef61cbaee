#pragma once

#include "app/TerminationSignals.h"
#include "base/Task.h"

#include <QMenu>

/// Composes everything, starts it and ends it.
class AppDelegate : public QObject
{
    Q_OBJECT

public:
    void startUp();

    /// The one way to end the program: writes what is pending, then leaves the event loop.
    Task<> shutDown();

    void showMenu();

private:
    void showStatusItem();
    void startAtLoginFromTheFirstRunOn();
    Task<> checkAIService();

    TerminationSignals m_terminationSignals;
    std::unique_ptr<QMenu> m_menu;
    bool m_isEnding = false;
};
