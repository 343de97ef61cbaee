// What memory and screen context cost: reading the text of a full-HD window, and creating the block with 200 facts. If
// there's a path as an argument, the picture of the window is saved there, so that you can compare the time with that
// of `OMP_THREAD_LIMIT=1 tesseract PATH -`.

#include "BenchApplication.h"
#include "config/Settings.h"
#include "memory/UserMemoryInjector.h"
#include "memory/UserMemoryStore.h"
#include "platform/TextRecognizer.h"
#include "ProcessUse.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <QElapsedTimer>
#include <QPainter>
#include <QRandomGenerator>

using namespace Qt::StringLiterals;

namespace {
// Draws lines of known words, has them recognized three times, and counts how many words come back
// in the right line.
void measureRecognition(const QString& picturePath)
{
    const QStringList vocabulary =
        u"the harbour opens at nine bring green folder lunch is on second floor nobody parks "
        "in yard questions go to Martha last train leaves early"_s.split(u' ');
    QImage picture(1920, 1080, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    painter.setFont({u"Inter"_s, 11});
    // The fixed seed gives the same text in each run of the program, so results stay comparable.
    QRandomGenerator random(1);
    QList<QStringList> written;
    // Gives 48 lines, the last at y = 30 + 47 * 22 = 1064.
    for (int y = 30; y < 1070; y += 22) {
        QStringList words;
        // The last word may pass 1780 pixels, and the picture's width of 1920 leaves room for it.
        while (painter.fontMetrics().horizontalAdvance(words.join(u' ')) < 1780)
            words << vocabulary[random.bounded(int(vocabulary.size()))];
        painter.drawText(20, y, words.join(u' '));
        written << words;
    }
    painter.end();
    if (!picturePath.isEmpty())
        picture.scaled(picture.size() * 1.5, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).save(picturePath);

    // Taken once, so each run reports the growth since before the first one, not since the run
    // before.
    const double before = ProcessUse::of().megabytes;
    for (int run = 0; run < 3; ++run) {
        QElapsedTimer timer;
        timer.start();
        const QStringList lines = await(TextRecognizer::shared().recognize(picture));
        const qint64 time = timer.elapsed();
        int right = 0, all = 0;
        for (qsizetype line = 0; line < written.size(); ++line) {
            // `value` returns an empty string for a line that wasn't recognized, and its words
            // then count as wrong.
            QStringList read = lines.value(line).split(u' ');
            for (const QString& word : written[line]) {
                // A word that was found is removed, so it can't count twice: "in in" read as "in"
                // is 1 of 2.
                right += read.removeOne(word);
                ++all;
            }
        }
        workers().waitForDone(); // a worker thread releases the recognizer's memory
        printf("window: %lld ms, %d of %d words, %.0f MB more resident\n", time, right, all,
               ProcessUse::of().megabytes - before);
    }
}

void measureFacts()
{
    // The facts have to be enabled before the requests below are measured.
    Settings::shared().userMemoryEnabled.set(true);
    Settings::shared().userMemoryPrivacyMode.set(false);
    UserMemoryStore& store = UserMemoryStore::shared();
    // The confidence runs from 0.3 to 0.9 in steps of 0.1: number 13 gets 0.3 + 6 / 10 = 0.9.
    for (int number = 0; number < 200; ++number)
        store.save({.content = u"Prefers 'Term%1' over 'term%1'"_s.arg(number), .confidence = 0.3 + number % 7 / 10.0});
    QList<qint64> times;
    QElapsedTimer timer;
    for (int run = 0; run < 101; ++run) {
        timer.start();
        UserMemoryInjector::prependMemory(u"request"_s, {{}, {}, AIProvider::openAI, {}});
        times << timer.nsecsElapsed();
    }
    // After sorting, index 50 of 101 is the median, with 50 times on either side, so a slow first
    // request hardly matters.
    std::ranges::sort(times);
    timer.start();
    store.flush();
    printf("200 facts: %.2f ms a request, %lld ms to write them\n", times[50] / 1e6, timer.elapsed());
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    // The scripted store must be in place before `measureFacts` first uses the memory store.
    install<SecretStore, ScriptedSecretStore>();
    // Without an argument, `value(1)` is empty, and no picture is saved.
    measureRecognition(QApplication::arguments().value(1));
    measureFacts();
}
