#pragma once

#include "platform/Workspace.h"

/// One active application. The test decides which of its windows is in front.
class ScriptedWorkspace : public Workspace
{
public:
    std::optional<Application> frontmost;
    QList<Application> shown;
    std::optional<Application> onTop;
    QString title;
    QRect frame; ///< of every window
    bool isTargetClosed = false;
    bool staysBelow = false;             ///< windows can't be raised
    QList<quint32> activated;            ///< IDs of windows
    std::optional<quint32> shownDesktop; ///< all windows are on the first one

    std::optional<Application> frontmostApplication() override { return frontmost; }
    QList<Application> shownApplications() override { return shown; }
    QString windowTitle(const Application&) override { return title; }
    QRect place(const Application&) override { return frame; }
    bool isAlwaysOnTop(const Application& application) override { return application == onTop; }
    Task<bool> activate(Application application) override
    {
        activated.append(application.window);
        if (shownDesktop)
            shownDesktop = 0;
        co_return !isTargetClosed;
    }
    std::optional<quint32> desktop() override { return shownDesktop; }
    void showDesktop(quint32 number) override { shownDesktop = number; }
    Task<bool> raise(quint32) override { co_return !staysBelow; }
};
