/*
 * Plays recordings to one speech recognizer and compares the text with the known transcripts.
 * `dictate` does this for one recording and measures only what follows the end of the speech,
 * while the helpers around it normalize and count words. `main` starts with an empty dictation, so
 * that the time and memory for loading the model show up there and not in later results.
 */
#include "BenchApplication.h"
#include "platform/linux/speech/LinuxSpeechRecognizer.h"
#include "ProcessUse.h"
#include "support/Await.h"
#include "support/Recordings.h"
#include "Timing.h"

#include <cstdio>
#include <numeric>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

// SpeechBench: how many words of recorded sentences speech recognition gets wrong, how long the text takes after
// the keys are released, and how much memory it needs.
namespace {
struct Speech
{
    QByteArray samples;
    QString text;
};

QList<Speech> sentences()
{
    QList<Speech> all;
    const QString lines = QString::fromUtf8(readFile(Recordings::folder + u"librivox/transcription"_s));
    // Takes lines such as `<s> good day </s> (a-01)`: the first group is the text, and the second
    // names the recording, here `librivox/a-01.wav`.
    for (const auto& line : QRegularExpression(uR"(<s> (.*) </s> \((.*)\))"_s).globalMatch(lines))
        all += {Recordings::samples(u"librivox/%1.wav"_s.arg(line.captured(2))), line.captured(1)};
    return all;
}

// Makes spelling comparable: everything except letters from a to z and apostrophes separates
// words. "Mr. Hale's 2 dogs" becomes mister, hale's, dogs.
QStringList wordsOf(const QString& text)
{
    static const QRegularExpression between(u"[^a-z']+"_s);
    return text.toLower().replace(QRegularExpression(uR"(\bmr\b)"_s), u"mister"_s).split(between, Qt::SkipEmptyParts);
}

/// The number of words that were changed, left out, or added.
int wrongWords(const QStringList& said, const QStringList& written)
{
    // This is the edit distance, kept in a single row: `row[i]` is the number of changes between
    // the words said so far and the first `i` written ones. Before any word is said, all `i` are
    // additions.
    std::vector<int> row(written.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (const QString& word : said) {
        // `diagonal` keeps the value of the previous row that the loop is about to overwrite. The
        // first column grows by one because each word said is missing from an empty text.
        int diagonal = row[0]++;
        // Takes the cheapest of leaving a word out, adding one, and matching or changing one. For
        // "a b" against "a c", the row goes from 0 1 2 to 1 0 1 and then 2 1 1, so one word is
        // wrong.
        for (qsizetype i = 1; i <= written.size(); ++i)
            diagonal =
                std::exchange(row[i], std::min({row[i] + 1, row[i - 1] + 1, diagonal + (word != written[i - 1])}));
    }
    return row.back();
}

struct Result
{
    QString text;
    double wait = 0;      ///< from the release of the keys to the text, in seconds
    double processor = 0; ///< the processor time used during that wait
};

// `atOnce` hands over the blocks without pauses, and `asSpoken` waits 50 ms before each, as a
// microphone would.
enum class Pace { atOnce, asSpoken };

// The samples may be empty. Then nothing is added, and the wait covers only what the recognizer
// does to finish.
Result dictate(SpeechRecognizer& recognizer, const QByteArray& samples, Pace pace)
{
    Result result;
    const auto session = recognizer.begin(u"en-US"_s, SpeechRecognizer::End::onRequest);
    // `result` is declared before the session, so it outlives the object whose signal writes to
    // it.
    QObject::connect(session.get(), &SpeechSession::ended, [&](const QString& text) { result.text = text; });
    // Derives the bytes in 50 ms from a silent recording of that length. The last block may be
    // shorter.
    const qsizetype block = Recordings::silence(50).size();
    for (qsizetype at = 0; at < samples.size(); at += block) {
        if (pace == Pace::asSpoken)
            await(sleepFor(50ms));
        session->add(samples.mid(at, block));
    }
    // Read just before finishing, so work done during the speech isn't counted.
    const double released = processorMilliseconds(Threads::all);
    result.wait = seconds([&] {
        session->finish();
        await(happened(session.get(), &SpeechSession::ended, 1h));
    });
    result.processor = (processorMilliseconds(Threads::all) - released) / 1000;
    return result;
}

// Added words count as wrong too, so the share can exceed 100 %. With 3 wrong of 120, it prints
// 2.5 %.
void printWrongWords(const char* title, SpeechRecognizer& recognizer, const QList<Speech>& recordings)
{
    int wrong = 0;
    int all = 0;
    for (const auto& [samples, text] : recordings) {
        wrong += wrongWords(wordsOf(text), wordsOf(dictate(recognizer, samples, Pace::atOnce).text));
        all += int(wordsOf(text).size());
    }
    printf("%s: %d of %d words wrong, %.1f %%\n", title, wrong, all, 100.0 * wrong / all);
}

void printMemory(const char* when)
{
    printf("memory %s: %.0f MB\n", when, ProcessUse::of().megabytes);
}

/// Repeats the sentences until the recording is this long, with no pauses except the reader's breaths.
Speech lasting(int seconds)
{
    Speech all;
    const QList<Speech> parts = sentences();
    // Starts over after the last sentence and stops once the length is reached, so the result can
    // be longer by part of a sentence. There must be at least one sentence.
    for (qsizetype i = 0; all.samples.size() < Recordings::silence(seconds * 1000).size(); ++i) {
        all.samples += parts[i % parts.size()].samples;
        // The space keeps the last word of a sentence apart from the first of the next.
        all.text += parts[i % parts.size()].text + u' ';
    }
    return all;
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    LinuxSpeechRecognizer recognizer;

    printMemory("at the start");
    const Result first = dictate(recognizer, {}, Pace::atOnce);
    printf("checking and loading: %.0f ms, processor %.0f ms\n", first.wait * 1000, first.processor * 1000);
    printMemory("with the model");
    printWrongWords("sentences", recognizer, sentences());
    for (const auto& [length, samples] :
         {std::pair(3, Recordings::sentence(880)), std::pair(3, Recordings::sentence(930)),
          std::pair(60, lasting(60).samples)}) {
        const Result result = dictate(recognizer, samples, Pace::asSpoken);
        printf("release to text after %d s: %.0f ms, processor %.0f ms\n", length, result.wait * 1000,
               result.processor * 1000);
    }
    printWrongWords("ten minutes", recognizer, {lasting(600)});
    printMemory("after all that");
}
