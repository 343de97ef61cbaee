#include "platform/linux/RepeatedStarts.h"

#include "platform/linux/ProgramWork.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <QFile>
#include <sys/inotify.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
/// Whether the program has just started another process. Browsers and programs that are built on them do that all the
/// time, and run themselves in it.
bool hasNewChild(qint64 processId)
{
    constexpr int startTime = 19; // in ticks since the computer was started
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    const qint64 aSecondAgo = (now.tv_sec - 1) * sysconf(_SC_CLK_TCK);
    return std::ranges::any_of(processesOf(processId).keys(), [&](qint64 process) {
        return processStatus(process).value(startTime).toLongLong() > aSecondAgo;
    });
}
} // namespace

RepeatedStarts::RepeatedStarts(KeyWatcher& shortcuts)
    : m_descriptor(inotify_init1(IN_NONBLOCK | IN_CLOEXEC)), m_notifier(m_descriptor, QSocketNotifier::Read)
{
    connect(&m_notifier, &QSocketNotifier::activated, this, &RepeatedStarts::read);
    connect(&shortcuts, &KeyWatcher::changed, this, [this](HeldKeys keys) {
        const std::optional<Application> front = keys.hold ? Workspace::shared().frontmostApplication() : std::nullopt;
        // A terminal only opens another window.
        if (front && front->processId && front->kind != ApplicationKind::terminal)
            watch(*front);
    });
}

RepeatedStarts::~RepeatedStarts()
{
    m_notifier.setEnabled(false);
    ::close(m_descriptor);
}

void RepeatedStarts::watch(const Application& application)
{
    // The kernel's own link also works for programs in a sandbox.
    const QString script = scriptOf(application.processId);
    const QString file = script.isEmpty() ? u"/proc/%1/exe"_s.arg(application.processId) : script;
    const int number = inotify_add_watch(m_descriptor, QFile::encodeName(file), IN_OPEN);
    if (number >= 0)
        m_programs[number].processId = application.processId;
}

void RepeatedStarts::read()
{
    alignas(inotify_event) char events[4096];
    ssize_t size = 0;
    while ((size = ::read(m_descriptor, events, sizeof events)) > 0) {
        for (const char* next = events; next < events + size;) {
            const auto* const event = reinterpret_cast<const inotify_event*>(next);
            const auto program = m_programs.find(event->wd);
            if (program != m_programs.end() && !hasNewChild(program->processId))
                program->lastStart = std::chrono::steady_clock::now();
            next += sizeof(inotify_event) + event->len;
        }
    }
}

KeyWatcher::TimePoint RepeatedStarts::lastOf(const Application& application)
{
    read();
    const auto program = std::ranges::find(m_programs, application.processId, &Program::processId);
    return std::max(program == m_programs.end() ? KeyWatcher::TimePoint() : program->lastStart,
                    m_openCalls.lastOf(application));
}
