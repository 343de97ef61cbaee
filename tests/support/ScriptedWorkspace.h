#pragma once

#include "platform/Workspace.h"

/// One application in front, in whichever window the test says.
class ScriptedWorkspace : public Workspace
{
public:
    std::optional<Application> frontmost;
    QList<Application> shown;
    QString title;
    bool isGone = false;

    std::optional<Application> frontmostApplication() override { return frontmost; }
    QList<Application> shownApplications() override { return shown; }
    QString windowTitle(const Application&) override { return title; }
    Task<bool> activate(Application) override { co_return !isGone; }
    Task<> raise(quint32) override { co_return; }
};
