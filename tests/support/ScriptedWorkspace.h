#pragma once

#include "platform/Workspace.h"

#include <functional>

/// A desktop on which the test decides which windows there are, and which one is active.
class ScriptedWorkspace : public Workspace
{
public:
    std::optional<Application> frontmost;
    QList<Application> shown;
    std::optional<Application> alwaysOnTop;
    QString title;
    QRect frame; ///< of every window
    bool isTargetClosed = false;
    bool refusesToRaise = false;
    QList<quint32> activatedWindows;
    std::function<void()> whileActivating; ///< what the user does in the meantime
    std::optional<quint32> currentDesktop; ///< all windows are on the first desktop

    std::optional<Application> frontmostApplication() override { return frontmost; }
    QList<Application> shownApplications() override { return shown; }
    QString windowTitle(const Application&) override { return title; }
    QRect geometry(const Application&) override { return frame; }
    bool isAlwaysOnTop(const Application& application) override { return application == alwaysOnTop; }
    Task<bool> activate(Application application) override
    {
        activatedWindows.append(application.window);
        if (whileActivating)
            whileActivating();
        if (currentDesktop)
            currentDesktop = 0;
        co_return !isTargetClosed;
    }
    std::optional<quint32> desktop() override { return currentDesktop; }
    void showDesktop(quint32 number) override { currentDesktop = number; }
    Task<bool> raise(quint32) override { co_return !refusesToRaise; }
};
