/*
 * Keeps at most one run alive as a local variable of the coroutine `organize`, with `m_run`
 * pointing to it meanwhile, and announces its end so that `shutDown` can wait for it.
 */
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
    std::optional<OrganizerRun::FinalMessage> finalMessage;
    {
        OrganizerRun run;
        m_run = &run;
        // Declared after `run` and so destroyed before it: the pointer never dangles, and
        // listeners to `runEnded` already find it null.
        const auto endRun = qScopeGuard([this] {
            m_run = nullptr;
            Q_EMIT runEnded();
        });
        finalMessage = co_await run.run();
        if (finalMessage && !finalMessage->newPaths.isEmpty())
            Q_EMIT filesMoved(finalMessage->newPaths);
    }
    // The run is over by now, so another can start while this message is open.
    if (finalMessage)
        co_await (finalMessage->isFailure ? warn : tell)(finalMessage->title, finalMessage->message, nullptr, {},
                                                         false);
}

Task<> DirectoryOrganizerController::shutDown()
{
    if (m_run)
        m_run->cancel();
    // Checks again, because if `cancel` ended the run at once, the signal has already been sent.
    if (m_run)
        co_await happened(this, &DirectoryOrganizerController::runEnded, 5s);
}
