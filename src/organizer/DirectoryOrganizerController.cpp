#include "organizer/DirectoryOrganizerController.h"

#include "organizer/OrganizerRun.h"
#include "ui/windows/Alert.h"

#include <QScopeGuard>

DirectoryOrganizerController& DirectoryOrganizerController::shared()
{
    static auto* const controller = new DirectoryOrganizerController;
    return *controller;
}

void DirectoryOrganizerController::startOrganize()
{
    if (m_run)
        m_run->showAgain();
    else
        start(organize(), "organizing a folder");
}

Task<> DirectoryOrganizerController::organize()
{
    std::optional<OrganizerRun::FinalMessage> ending;
    {
        OrganizerRun run;
        m_run = &run;
        const auto forget = qScopeGuard([this] {
            m_run = nullptr;
            Q_EMIT runEnded();
        });
        ending = co_await run.run();
        if (ending && !ending->newPaths.isEmpty())
            Q_EMIT filesMoved(ending->newPaths);
    }
    if (ending)
        co_await (ending->isFailure ? warn : tell)(ending->title, ending->message, nullptr, {}, false);
}

Task<> DirectoryOrganizerController::shutDown()
{
    if (m_run)
        m_run->cancel();
    if (m_run)
        co_await happened(this, &DirectoryOrganizerController::runEnded, 5s);
}
