/*
 * Presses real keys through Fingers and runs the event loop until their effect shows, first with
 * an empty history and then with 5,000 entries. An event filter on the application counts the
 * paints of the list, which tells when rows have appeared. A round with entries opens the history,
 * searches it and pastes into a line edit, which closes the cycle for the next round. Medians are
 * printed, followed by the cost of one huge text and of clearing the entries.
 */
#include "BenchApplication.h"
#include "clipboard/ClipboardHistoryController.h"
#include "clipboard/ClipboardHistoryStore.h"
#include "platform/HistoryChord.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "Timing.h"

#include <cstdio>
#include <QLineEdit>
#include <QListView>

using namespace Qt::StringLiterals;

// ClipboardBench: how long users wait for the clipboard history, from real keystrokes to painted rows and to the pasted
// text. Run it under tests/support/with-x.
namespace {
constexpr int rounds = 21;

/// Counts how often the history's list is painted.
class Paints : public QObject
{
public:
    int count = 0;

    bool eventFilter(QObject* watched, QEvent* event) override
    {
        // A list view paints on its viewport, a child widget, so the receiver of the paint event
        // has the QListView as its parent.
        count += event->type() == QEvent::Paint && qobject_cast<QListView*>(watched->parent());
        return false;
    }
};

/// About 1 KB of words. The same number always gives the same text.
QString entry(int number)
{
    static const QStringList words = u"the Quick brown fox jumps über a lazy dog while we wait"_s.split(u' ');
    QString text = QString::number(number);
    // A word takes at least two characters with its space, so word stays below 500 and no two
    // entries hash the same numbers.
    for (int word = 0; text.size() < 1000; ++word)
        text += u' ' + words[qsizetype(qHash(number * 1000 + word) % size_t(words.size()))];
    return text;
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    Paints paints;
    qApp->installEventFilter(&paints);
    QObject::connect(&HistoryChord::shared(), &HistoryChord::pressed,
                     [] { ClipboardHistoryController::shared().toggle(); });
    ClipboardHistoryStore& store = ClipboardHistoryStore::shared();
    QLineEdit field;
    field.show();
    if (!HistoryChord::shared().claim() || !waitUntil([&] { return store.isLoaded() && field.hasFocus(); }))
        return 1;

    Fingers fingers;
    const auto millisecondsUntil = [&](std::initializer_list<const char*> keys, auto isDone) {
        paints.count = 0;
        const double time = seconds([&] {
            fingers.press(keys);
            // Without this limit, a key that has no effect could leave the loop below waiting for
            // events for good.
            QTimer limit;
            limit.callOnTimeout([&] { qFatal("Nothing came of the key %s", *std::rbegin(keys)); });
            limit.start(10s);
            while (!isDone())
                QApplication::processEvents(QEventLoop::WaitForMoreEvents);
        });
        // The keys are released after the clock has stopped, and the pause keeps the events that
        // follow out of the next measurement.
        fingers.release();
        await(sleepFor(200ms));
        return time * 1000;
    };
    const auto isPainted = [&] { return paints.count > 0; };
    const auto chord = [&] { return millisecondsUntil({"Super_L", "Shift_L", "v"}, isPainted); };

    std::vector<double> empty, full, allMatch, noneMatches, paste;
    for (int round = 0; round < rounds; ++round) {
        empty.push_back(chord());
        millisecondsUntil({"Escape"}, [&] { return field.hasFocus(); });
    }
    for (int number = 0; number < 5000; ++number)
        store.save(ClipboardItem::copied(entry(number), Application{.name = u"Editor"_s}));
    for (int round = 0; round < rounds; ++round) {
        full.push_back(chord());
        allMatch.push_back(millisecondsUntil({"w"}, isPainted));
        // The second letter makes the search "ww", which no entry contains. BackSpace then returns
        // it to "w", so that Return has an entry to paste.
        noneMatches.push_back(millisecondsUntil({"w"}, isPainted));
        millisecondsUntil({"BackSpace"}, isPainted);
        // Removes what the round before has pasted. Otherwise the wait for text would end at once.
        field.clear();
        paste.push_back(millisecondsUntil({"Return"}, [&] { return !field.text().isEmpty(); }));
    }
    printf("chord to rows: %.1f ms, %.2f times an empty history; the very first time %.0f ms\n", median(full),
           median(full) / median(empty), empty.front());
    printf("letter to rows: %.1f ms when all entries match, %.1f ms when none does\n", median(allMatch),
           median(noneMatches));
    printf("Return to the text: %.1f ms\n", median(paste));
    ClipboardItem huge;
    const double onWorker = seconds([&] { huge = ClipboardItem::copied(entry(0).repeated(20'000), {}); });
    const double before = processorMilliseconds(Threads::all);
    const double saving = seconds([&] { store.save(huge); });
    printf("a text of 20 MB: %.0f ms on a worker, %.0f ms to save it (%.0f ms of the processor)\n", onWorker * 1000,
           saving * 1000, processorMilliseconds(Threads::all) - before);
    printf("clearing them: %.0f ms\n", seconds([&] { store.clearUnpinned(); }) * 1000);
}
