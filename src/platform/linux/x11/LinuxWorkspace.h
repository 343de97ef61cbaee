#pragma once

#include "platform/linux/x11/X11Connection.h"
#include "platform/Workspace.h"

class LinuxWorkspace : public Workspace
{
public:
    explicit LinuxWorkspace(X11Connection& server) : m_server(server) {}

    std::optional<Application> frontmostApplication() override;
    QList<Application> shownApplications() override;
    QString windowTitle(const Application& application) override;
    QRect geometry(const Application& application) override;
    bool isAlwaysOnTop(const Application& application) override;
    Task<bool> activate(Application application) override;
    std::optional<quint32> desktop() override { return m_server.number(m_server.root(), "_NET_CURRENT_DESKTOP"); }
    void showDesktop(quint32 number) override;
    Task<bool> raise(quint32 window) override;

protected:
    X11Connection& m_server;

private:
    Application applicationOf(quint32 window);
    void requestActivation(quint32 window);
    /// Whether another window covers part of this one. Also true if that can't be ruled out. Windows that are always on
    /// top, such as a video call, don't count.
    bool isCovered(quint32 window);

    int m_activationCount = 0; ///< counts the requests to activate a window
};
