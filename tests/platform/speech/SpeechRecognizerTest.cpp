/*
 * Runs LinuxSpeechRecognizer with the downloaded models on recordings, silence and noise.
 * Dictation collects what a session sends, and textOf() takes a recording through a whole session:
 * add, finish, wait for the end. FetchedCopy gives a test a model folder of its own, in which it
 * can damage or remove files. Some tests use the shared recognizer, while those that change files
 * create their own for such a folder.
 */
#include "base/process/Process.h"
#include "platform/linux/speech/LinuxSpeechRecognizer.h"
#include "support/Await.h"
#include "support/Recordings.h"

#include <gtest/gtest.h>
#include <QFileInfo>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using Recordings::silence;

namespace {

const std::string text = "go forward ten meters";
const QByteArray& speech()
{
    static const QByteArray samples = readFile(Recordings::goForward);
    return samples;
}

/// The text in lowercase, without punctuation and figures.
std::string normalized(QString text)
{
    // "Go forward 10 meters." becomes "go forward ten meters", so the tests accept either way of
    // writing it.
    return text.toLower().remove(QRegularExpression(u"[.,]"_s)).replace(u"10"_s, u"ten"_s).toStdString();
}

/// A session, and everything that it has sent.
struct Dictation
{
    std::unique_ptr<SpeechSession> session;
    QStringList heard;
    QStringList failed;
    QStringList ended;

    // The connections keep a pointer to this object, so it mustn't be moved while its session
    // exists.
    explicit Dictation(SpeechRecognizer& recognizer, SpeechRecognizer::End end = SpeechRecognizer::End::onRequest,
                       const QString& language = u"en-US"_s)
        : session(recognizer.begin(language, end))
    {
        QObject::connect(session.get(), &SpeechSession::heard, [this](const QString& text) { heard += text; });
        QObject::connect(session.get(), &SpeechSession::failed, [this](const QString& text) { failed += text; });
        QObject::connect(session.get(), &SpeechSession::ended, [this](const QString& text) { ended += text; });
    }

    // Waits for the next report, not for one that has already come, so call it right after adding
    // the sound.
    bool showsWords() { return await(happened(session.get(), &SpeechSession::heard, patience)); }

    QString text()
    {
        // If the session has already ended, no further signal would come, and waiting for it would
        // use up all the patience. The default text tells a session without an end from one that
        // heard nothing.
        if (ended.isEmpty())
            await(happened(session.get(), &SpeechSession::ended, patience));
        return ended.value(0, u"never ended"_s);
    }
};

QString textOf(SpeechRecognizer& recognizer, const QByteArray& samples)
{
    Dictation dictation(recognizer);
    dictation.session->add(samples);
    dictation.session->finish();
    return dictation.text();
}

/// The downloaded files as links, so that a test can replace them.
struct FetchedCopy : QTemporaryDir
{
    // The "/." copies what is in the folder instead of the folder itself.
    FetchedCopy()
    {
        const QString fetched = LinuxSpeechRecognizer::defaultFolders().last();
        await(runProcess({u"cp"_s, {u"--recursive"_s, u"--symbolic-link"_s, fetched + u"/."_s, path()}}));
    }

    void replace(const QString& file, const QByteArray& content) const
    {
        // Without this, writing would follow the link and change the downloaded file itself.
        QFile::remove(filePath(file));
        writeFile(filePath(file), content);
    }
};

} // namespace

TEST(SpeechRecognizerTest, SupportsTheLanguagesOfInstalledModels)
{
    const FetchedCopy files;
    LinuxSpeechRecognizer recognizer({files.path()});
    EXPECT_TRUE(recognizer.knows(u"en_GB"_s));
    EXPECT_FALSE(recognizer.knows(u"de-DE"_s));
    EXPECT_FALSE(recognizer.knows({}));
    EXPECT_TRUE(recognizer.languageInstallCommand(u"de-DE"_s).endsWith(u"/fetch-speech multilingual"));
    // Without its last word, the command is the path of the script, which has to exist and be
    // executable.
    EXPECT_TRUE(QFileInfo(recognizer.languageInstallCommand(u"de-DE"_s).section(u' ', 0, -2)).isExecutable());
    EXPECT_TRUE(recognizer.languageInstallCommand(u"ja-JP"_s).isEmpty());

    // The recognizer already exists, so it has to look at the files again to notice that one is
    // missing.
    QFile::remove(files.filePath(u"english/decoder.onnx"_s));
    EXPECT_FALSE(recognizer.knows(u"en-US"_s));
    EXPECT_TRUE(recognizer.languageInstallCommand(u"en-US"_s).endsWith(u"/fetch-speech english"));
    // The language stays unknown until the last of the four files is there. Their content isn't
    // checked at this point, so a "?" will do.
    for (const QString& file : {u"encoder.onnx"_s, u"decoder.onnx"_s, u"joiner.onnx"_s, u"tokens.txt"_s}) {
        EXPECT_FALSE(recognizer.knows(u"de-DE"_s));
        files.replace(u"multilingual/"_s + file, "?");
    }
    EXPECT_TRUE(recognizer.knows(u"de-DE"_s));
    EXPECT_FALSE(recognizer.knows(u"ja-JP"_s));
}

TEST(SpeechRecognizerTest, TranscribesSpeechButNotNoise)
{
    SpeechRecognizer& recognizer = SpeechRecognizer::shared();
    EXPECT_EQ(textOf(recognizer, Recordings::sentence(930)).toStdString(),
              "He might even have been made amiable himself.");
    // An even offset keeps the two-byte samples intact. The part has 24,000 bytes, so 12,000
    // samples.
    EXPECT_EQ(normalized(textOf(recognizer, silence(2000) + speech().mid(13'000, 24'000) + silence(2000))),
              "go forward");

    QByteArray noise = silence(3000);
    QRandomGenerator random(1);
    // The odd bytes are the high ones of little-endian samples. Values from -20 to 19 there make
    // noise of up to about 5,120, and the fixed seed makes it the same in each run.
    for (qsizetype high = 1; high < noise.size(); high += 2)
        noise[high] = char(random.bounded(-20, 20));
    EXPECT_EQ(textOf(recognizer, noise).toStdString(), "");
}

TEST(SpeechRecognizerTest, ExplainsHowToRepairADamagedModel)
{
    for (const QString& file : {u"english/tokens.txt"_s, u"detector/detector.onnx"_s}) {
        const FetchedCopy files;
        files.replace(file, "damaged\n");
        LinuxSpeechRecognizer recognizer({files.path()});
        Dictation dictation(recognizer);
        dictation.session->add(speech());
        // finish() isn't called: the failure itself has to end the session, with an empty text.
        // The command names the English model even if the detector is what's damaged.
        EXPECT_EQ(dictation.text().toStdString(), "");
        EXPECT_TRUE(dictation.failed.value(0).endsWith(u"fetch-speech english"));
    }
}

TEST(SpeechRecognizerTest, IgnoresOutdatedFilesInTheHomeFolder)
{
    const FetchedCopy home;
    home.replace(u"english/encoder.onnx"_s, "last year's");
    home.replace(u"detector/detector.onnx"_s, "last year's");
    // The folder with the outdated files comes first, so the recognizer has to go on to the second
    // one.
    LinuxSpeechRecognizer recognizer({home.path(), LinuxSpeechRecognizer::defaultFolders().last()});
    EXPECT_EQ(normalized(textOf(recognizer, speech())), text);
}

TEST(SpeechRecognizerTest, UnloadsAnIdleModel)
{
    const FetchedCopy files;
    LinuxSpeechRecognizer recognizer({files.path()}, 1ms);
    EXPECT_EQ(normalized(textOf(recognizer, speech())), text);
    files.replace(u"english/tokens.txt"_s, "damaged\n"); // this is noticed when the model is loaded again
    // The model may still be loaded at the first attempts, which then return the text. Once it has
    // been unloaded, loading fails and the text is empty.
    EXPECT_TRUE(waitUntil([&] { return textOf(recognizer, speech()).isEmpty(); }));
}

TEST(SpeechRecognizerTest, UsesEnglishModelsOnlyForEnglish)
{
    const FetchedCopy files;
    for (const QString& file : {u"encoder.onnx"_s, u"decoder.onnx"_s, u"joiner.onnx"_s, u"tokens.txt"_s})
        files.replace(u"multilingual/"_s + file, "damaged");
    LinuxSpeechRecognizer recognizer({files.path()});
    Dictation german(recognizer, SpeechRecognizer::End::onRequest, u"de-DE"_s);
    german.session->add(speech());
    EXPECT_EQ(german.text().toStdString(), "");
    // The English model in the same folder is intact, but it mustn't be used as a substitute.
    EXPECT_TRUE(german.failed.value(0).endsWith(u"fetch-speech multilingual"));
}

TEST(SpeechRecognizerTest, JoinsSpeechAcrossPauses)
{
    SpeechRecognizer& recognizer = SpeechRecognizer::shared();
    Dictation dictation(recognizer);
    dictation.session->add(speech() + silence(2000));
    ASSERT_TRUE(dictation.showsWords());
    dictation.session->add(speech());
    dictation.session->finish();
    // A second request to finish must have no effect. The count of ends is checked after another
    // whole dictation, so a second end would have had time to arrive.
    dictation.session->finish();
    EXPECT_EQ(normalized(dictation.text()), text + ' ' + text);
    EXPECT_EQ(normalized(dictation.heard.value(0)), text);

    EXPECT_EQ(textOf(recognizer, silence(500)), QString());
    EXPECT_EQ(dictation.ended.size(), 1);
}

TEST(SpeechRecognizerTest, StopsListeningAtAPauseIfRequested)
{
    SpeechRecognizer& recognizer = SpeechRecognizer::shared();
    Dictation question(recognizer, SpeechRecognizer::End::onPause);
    question.session->add(silence(3000));
    // Makes sure that the silence has been processed on its own. Three seconds without any words
    // before them mustn't end the session.
    ASSERT_TRUE(await(happened(question.session.get(), &SpeechSession::caughtUp, patience)));
    question.session->add(speech() + silence(300));
    ASSERT_TRUE(question.showsWords());
    EXPECT_TRUE(question.ended.isEmpty());
    // With the 300 ms from before, the pause lasts 1.8 seconds and ends the session without
    // finish(). The speech after it mustn't appear in the text.
    question.session->add(silence(1500) + speech());
    EXPECT_EQ(normalized(question.text()), text);
}

TEST(SpeechRecognizerTest, DoesNotMixConcurrentDictations)
{
    SpeechRecognizer& recognizer = SpeechRecognizer::shared();
    // This session is destroyed at the end of the statement, right after it was given speech. What
    // it leaves behind mustn't reach the next ones.
    Dictation{recognizer}.session->add(speech());
    Dictation first(recognizer);
    Dictation second(recognizer);
    first.session->add(speech());
    second.session->add(speech());
    ASSERT_TRUE(second.showsWords());
    // Drops one session while the other is still open. A third then runs from start to end before
    // the second one finishes, and each must get its own text alone.
    first.session.reset();

    EXPECT_EQ(normalized(textOf(recognizer, speech())), text);
    second.session->finish();
    EXPECT_EQ(normalized(second.text()), text);
    EXPECT_TRUE(first.ended.isEmpty());
}
