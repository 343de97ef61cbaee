#pragma once

#include "platform/Workspace.h"

/// One application in front, in whichever window the test says.
class ScriptedWorkspace : public Workspace
{
public:
    std::optional<Application> frontmost;
    QString title;
    bool isGone = false;
    quint32 activated = 0; ///< the window that was last brought to the front

    std::optional<Application> frontmostApplication() override { return frontmost; }
    QString windowTitle(const Application&) override { return title; }
    Task<bool> activate(Application application) override
    {
        activated = application.window;
        co_return !isGone;
    }
};
