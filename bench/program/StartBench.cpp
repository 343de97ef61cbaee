#include "ProcessUse.h"
#include "Session.h"
#include "support/Await.h"
#include "Timing.h"
#include "TrayPlace.h"

#include <cstdio>

using namespace Qt::StringLiterals;

// StartBench [SECONDS]: compares Quorin with a minimal tray program, first in a new home folder and then with every
// feature on. It waits SECONDS before it reads their memory, and then counts wake-ups for as long again.
namespace {
/// A program whose icon is in the tray.
class Started
{
public:
    Started(const QString& program, TrayPlace& tray)
    {
        const auto start = Clock::now();
        // Without the argument, Quorin would open its settings.
        m_process.launch(QCoreApplication::applicationDirPath() + program, {u"--at-login"_s});
        const xcb_window_t icon = tray.awaitIcon();
        toIcon = milliseconds(Clock::now() - start);
        tray.awaitPicture(icon);
        toPicture = milliseconds(Clock::now() - start);
    }

    ~Started()
    {
        m_process.terminate();
        await(happened(&m_process, &QProcess::finished, 30s));
    }

    ProcessUse use() const { return ProcessUse::of(m_process.processId()); }

    double toIcon;    ///< until it has a place in the tray
    double toPicture; ///< until it's drawn there

private:
    ServerProcess m_process;
};

void report(const char* what, const char* unit, double ours, double plain)
{
    printf("  %s: %.1f %s against %.1f %s, %.2f times\n", what, ours, unit, plain, unit, ours / plain);
}

void compare(std::chrono::seconds wait)
{
    const QString programs[] = {u"/../src/quorin"_s, u"/PlainTray"_s};
    TrayPlace tray;
    std::vector<double> toIcon[2], toPicture[2];
    for (int round = 0; round < 20; ++round) {
        for (int i : {0, 1}) {
            const Started program(programs[i], tray);
            toIcon[i].push_back(program.toIcon);
            toPicture[i].push_back(program.toPicture);
            await(sleepFor(300ms)); // Quorin creates its keys on the first start
        }
    }
    report("start to icon", "ms", std::ranges::min(toIcon[0]), std::ranges::min(toIcon[1]));
    report("start to its picture", "ms", std::ranges::min(toPicture[0]), std::ranges::min(toPicture[1]));

    const Started quorin(programs[0], tray);
    const Started plain(programs[1], tray);
    await(sleepFor(wait));
    const ProcessUse quorinUse = quorin.use();
    const ProcessUse plainUse = plain.use();
    report("memory", "MB", quorinUse.megabytes, plainUse.megabytes);
    await(sleepFor(wait));
    printf("  wake-ups in %d idle seconds: %s against %s\n", int(wait.count()),
           qPrintable(quorin.use().wakeUpsSince(quorinUse)), qPrintable(plain.use().wakeUpsSince(plainUse)));
}
} // namespace

int main(int argc, char* argv[])
{
    Session session(argc, argv);
    const std::chrono::seconds wait(argc > 1 ? atoi(argv[1]) : 60);
    puts("In a fresh home");
    compare(wait);
    session.switchEverythingOn();
    puts("With everything on");
    compare(wait);
}
