/*
 * Starts a helper program, and controls it with signals.
 */
#include "support/ServerProcess.h"

#include <csignal>
#include <sys/prctl.h>

void ServerProcess::launch(const QString& program, const QStringList& arguments)
{
    // Runs in the child process. The kernel then kills the program when the thread that launched
    // it ends, even if no destructor runs.
    setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
    setStandardErrorFile(nullDevice());
    start(program, arguments);
    if (!waitForStarted())
        qFatal("%s is missing", qPrintable(program));
}

void ServerProcess::end()
{
    kill();
    waitForFinished();
}

void ServerProcess::hang()
{
    ::kill(pid_t(processId()), SIGSTOP);
}

void ServerProcess::wake()
{
    ::kill(pid_t(processId()), SIGCONT);
}
