// What it costs to organize a folder and to name screenshots, compared with `openssl` and `tesseract`, and the longest
// time for which the main thread is blocked. Writes 2 GB of temporary files.

#include "base/Files.h"
#include "BenchApplication.h"
#include "organizer/DirectoryOrganizerAIPlanner.h"
#include "organizer/DirectoryOrganizerExecutor.h"
#include "organizer/DirectoryOrganizerScanner.h"
#include "organizer/preview/DirectoryOrganizerPreviewWindowController.h"
#include "screenshots/ScreenshotMonitor.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedModel.h"
#include "support/ScriptedNotifier.h"
#include "support/ScriptedSecretStore.h"
#include "Timing.h"
#include "ui/windows/QuickActionProgressController.h"

#include <QAbstractEventDispatcher>
#include <QDir>
#include <QPainter>
#include <QProcess>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

namespace {
/// The longest time between two returns to the event loop. It's processor time, which other programs hardly affect.
double longestTurnMilliseconds(const std::function<void()>& work)
{
    // Both readings come from the calling thread alone, so work that's handed to other threads
    // doesn't count as blocking.
    double last = processorMilliseconds(Threads::thisOne);
    double longest = 0;
    // The connection ends with this object, so the handler can't run after the locals it refers to
    // are gone.
    QObject scope;
    QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::awake, &scope, [&] {
        // Stores the new reading and gets the previous one in a single step. If the last was 100
        // ms and the new one is 130, this turn took 30.
        const double before = std::exchange(last, processorMilliseconds(Threads::thisOne));
        longest = std::max(longest, last - before);
    });
    work();
    return longest;
}

// Returns the elapsed time in seconds, including the start of the shell. Output is discarded so
// that printing it costs nothing.
double shell(const QString& command)
{
    return seconds([&] { QProcess::execute(u"sh"_s, {u"-c"_s, command + u" >/dev/null 2>&1"_s}); });
}

void measureOrganizer()
{
    const QString folder = QDir::home().filePath(u"mess"_s);
    QDir().mkpath(folder);
    for (int number = 0; number < 10'000; ++number) {
        QFile file(u"%1/%2.bin"_s.arg(folder).arg(number));
        file.open(QFile::WriteOnly);
        // All files have the same size but begin with different numbers, so size alone can't tell
        // that none is a duplicate.
        file.write(QByteArray::number(number).leftJustified(200'000));
        // The bytes have to reach the file before its time is set, since a later write would make
        // it new again.
        file.flush();
        file.setFileTime(QDate(2024, 1, 1).startOfDay(), QFile::FileModificationTime); // new files count as in use
    }
    // Kept outside the loop because the scripted model below composes its answers from the last
    // scan.
    DirectoryScan scan;
    for (int run = 0; run < 3; ++run) {
        const double reference = shell(u"cd ~/mess && openssl dgst -sha256 *"_s);
        const double own = seconds([&] { scan = await(DirectoryOrganizerScanner::scan(folder)); });
        printf("scan: %.2f s, openssl %.2f s, %.2f times\n", own, reference, own / reference);
    }

    // The closure refers to this pointer and reads it only when a prompt arrives, by which time it
    // has been assigned.
    std::shared_ptr<ScriptedModel> model;
    model = std::make_shared<ScriptedModel>([&] {
        QStringList moves;
        // Answers the nth prompt with the nth group of 50 entries: for the third, `mid(100, 50)`
        // gives entries 100 to 149. This relies on the planner asking about 50 files at a time in
        // the order of the scan, and on the prompt being recorded before the closure is called.
        for (const DirectoryFileEntry& entry : scan.entries.mid((model->prompts.size() - 1) * 50, 50))
            moves << uR"({"op":"move","source":"%1","destination":"data","reason":"Data"})"_s.arg(entry.relativePath);
        return AIReply{u"[%1]"_s.arg(moves.join(u','))};
    });
    QuickActionProgressController progress;
    progress.show(u"Scanning"_s);
    // Lets the window appear first, so that opening it doesn't count towards the longest turn.
    await(sleepFor(100ms));
    const auto tell = [&](const QString& status) {
        progress.updateMessage(status);
        QCoreApplication::processEvents(); // the scripted model never waits, so the event loop wouldn't run
    };
    QList<OrganizerOperation> plan;
    const double longest = longestTurnMilliseconds([&] {
        const DirectoryScan scan = await(DirectoryOrganizerScanner::scan(folder));
        const auto groups = await(DuplicateDetector::findDuplicates(scan.entries));
        plan = await(DirectoryOrganizerAIPlanner(model, tell, {})
                         .planOperations(scan.entries, groups, folder, scan.subfolders))
                   ->operations;
        await(DirectoryOrganizerExecutor::execute(plan, folder, tell));
    });
    printf("scanning, planning and %lld moves: longest turn %.1f ms\n", plan.size(), longest);

    // Closes the preview from outside, as nobody is there to click. `first(5000)` requires a plan
    // with at least that many operations.
    std::stop_source close;
    printf("preview of 5,000 rows: longest turn %.1f ms\n", longestTurnMilliseconds([&] {
               auto preview = DirectoryOrganizerPreviewWindowController::showPreview(plan.first(5000), folder, {},
                                                                                     close.get_token());
               // The event loop runs for 300 ms while the preview is open, so work it does after
               // opening is measured too. Then the stop is requested, and awaiting the task sees
               // it through to its end.
               await(sleepFor(300ms));
               close.request_stop();
               await(std::move(preview));
           }));
}

void measureScreenshots(const ScriptedNotifier& notifier)
{
    QImage picture(1920, 1080, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    painter.setFont({u"Inter"_s, 11});
    // Draws 48 lines of text, from y = 30 to y = 1064, each with its own number.
    for (int y = 30; y < 1070; y += 22)
        painter.drawText(20, y, u"The harbour opens at %1, and the last train leaves early. "_s.arg(y).repeated(4));
    // Painting has to end before the image is saved.
    painter.end();
    picture.save(QDir::home().filePath(u"page.png"_s));
    // Reading the finished file once means that a simulated screenshot costs only the writing of
    // its bytes, not another encoding.
    const QByteArray png = readFile(QDir::home().filePath(u"page.png"_s));

    QDir::home().mkpath(u"Pictures/Screenshots"_s);
    ScreenshotMonitor::shared().startMonitoring();
    const auto shoot = [&](int count) {
        for (int number = 0; number < count; ++number)
            writeFile(QDir::home().filePath(u"Pictures/Screenshots/%1.png"_s.arg(number)), png);
    };
    // Waits for the monitor's signal that its work is done, for an hour at most.
    const auto waitForNames = [] { await(happened(&ScreenshotMonitor::shared(), &ScreenshotMonitor::becameIdle, 1h)); };
    for (int run = 0; run < 2; ++run) {
        // Keeps tesseract from spreading its work over several OpenMP threads.
        const double reference = shell(u"OMP_THREAD_LIMIT=1 tesseract ~/page.png -"_s);
        shoot(1);
        // Takes off the one second that the output lists separately. If the wait took 1.8 s, 0.8 s
        // is compared with tesseract's time.
        const double own = seconds(waitForNames) - 1;
        printf("screenshot: 1 s + %.2f s, tesseract %.2f s, %.2f times\n", own, reference, own / reference);
    }
    shoot(20);
    const double longest = longestTurnMilliseconds(waitForNames);
    // The number of names includes those from the two single screenshots before.
    printf("twenty at once: %lld names in all, longest turn %.1f ms\n", notifier.shown.size(), longest);

    // Counts voluntary context switches of this thread, which happen when it blocks to wait. In an
    // idle program that tells how often something woke it.
    const auto wakeUps = [] {
        rusage usage;
        getrusage(RUSAGE_THREAD, &usage);
        return usage.ru_nvcsw;
    };
    // Gives leftover work from the screenshots a second to settle before the count starts.
    await(sleepFor(1s));
    const long before = wakeUps();
    await(sleepFor(5s));
    printf("wake-ups in five idle seconds, their end included: %ld\n", wakeUps() - before);
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    // The scripted stores replace the real ones before the code that uses them runs. The notifier,
    // too, is installed before monitoring starts, so it collects every name shown.
    install<SecretStore, ScriptedSecretStore>();
    measureOrganizer();
    measureScreenshots(*install<Notifier, ScriptedNotifier>());
}
