/*
 * Compares two tray programs by the time until their icon appears and by their memory after a
 * wait. Each measurement starts a program in its own process with a temporary home, waits for the
 * icon and ends the program again. Start times come from many short runs, memory from one long run
 * each.
 */
#include "TrayPlace.h"

#include <algorithm>
#include <cstdio>
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <QThread>

using namespace Qt::StringLiterals;

// StartBench [SECONDS]: compares Quorin with the least a tray program can be. Run it under tests/support/with-x.
namespace {
struct Run
{
    double milliseconds;
    double megabytes;
};

Run run(const QString& program, const QString& home, int seconds)
{
    TrayPlace place;
    QProcess process;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert(u"HOME"_s, home);
    process.setProcessEnvironment(environment);
    QElapsedTimer time;
    time.start();
    process.start(QCoreApplication::applicationDirPath() + program);
    place.awaitIcon();
    const double milliseconds = double(time.nsecsElapsed()) / 1e6;

    // The wait comes after the start time is taken, so it affects only the memory figure.
    QThread::sleep(seconds);
    QFile memory(u"/proc/%1/statm"_s.arg(process.processId()));
    const bool isOpen = memory.open(QFile::ReadOnly);
    // The second field of statm is the number of resident pages. If the file can't be opened, the
    // result is 0.
    const double pages = isOpen ? memory.readAll().split(' ').value(1).toDouble() : 0;
    process.terminate();
    process.waitForFinished();
    // Counts pages of 4096 bytes and megabytes of a million bytes: 25,000 pages are 102.4 MB.
    return {milliseconds, pages * 4096 / 1e6};
}
} // namespace

int main(int argc, char* argv[])
{
    const QCoreApplication application(argc, argv);
    const int seconds = argc > 1 ? atoi(argv[1]) : 60;
    const QString programs[] = {u"/PlainTray"_s, u"/../src/quorin"_s};
    const QTemporaryDir home;
    // Larger than any real start time in milliseconds, so the first round replaces both.
    double best[] = {1e9, 1e9};
    for (int round = 0; round < 20; ++round) {
        // The programs take turns, so a slow spell of the machine doesn't hit only one of them.
        // Keeping the minimum drops runs that were disturbed.
        for (int i : {0, 1})
            best[i] = std::min(best[i], run(programs[i], home.path(), 0).milliseconds);
    }
    const double memory[] = {run(programs[0], home.path(), seconds).megabytes,
                             run(programs[1], home.path(), seconds).megabytes};
    printf("start to icon: %.0f ms against %.0f ms, %.2f times\n", best[1], best[0], best[1] / best[0]);
    printf("memory after %d s: %.1f MB against %.1f MB, %.2f times\n", seconds, memory[1], memory[0],
           memory[1] / memory[0]);
}
