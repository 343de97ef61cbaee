/*
 * Feeds recorded speech and silence to speech sessions and compares the text they report. A
 * Dictation begins a session and collects its signals: "heard" comes while the session is running,
 * "ended" brings the whole text. Audio goes in through add(), and finish() ends a session that
 * doesn't end at a pause by itself.
 */
#include "platform/linux/SphinxRecognizer.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QFile>

using namespace Qt::StringLiterals;

namespace {

const QString words = u"go forward ten meters"_s;

QByteArray speech()
{
    QFile file(u"/usr/share/pocketsphinx/test/data/goforward.raw"_s);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

QByteArray silence(int milliseconds)
{
    // A millisecond takes 32 bytes, so 2000 ms are 64,000 zero bytes.
    return QByteArray(milliseconds * 32, '\0');
}

/// A session with all that came from it.
struct Dictation
{
    std::unique_ptr<SpeechSession> session;
    QStringList heard;
    QStringList ended;

    explicit Dictation(SpeechRecognizer& recognizer, SpeechRecognizer::End end = SpeechRecognizer::End::whenTold)
        : session(recognizer.begin(u"en-US"_s, end))
    {
        // Both handlers keep a pointer to this object, so a Dictation must stay where it was
        // created.
        QObject::connect(session.get(), &SpeechSession::heard, [this](const QString& text) { heard += text; });
        QObject::connect(session.get(), &SpeechSession::ended, [this](const QString& text) { ended += text; });
    }

    QString text()
    {
        // The signal may have come already, and waiting for another would take the full 30
        // seconds. The fallback text tells a session that never ended from one that ended with an
        // empty text.
        if (ended.isEmpty())
            await(happened(session.get(), &SpeechSession::ended, 30s));
        return ended.value(0, u"never ended"_s);
    }
};

} // namespace

TEST(SpeechRecognizerTest, KnowsEnglishWhereItsModelIs)
{
    const auto recognizer = SpeechRecognizer::forThisDesktop();
    EXPECT_TRUE(recognizer->knows(u"en-US"_s));
    EXPECT_TRUE(recognizer->knows(u"en_GB"_s));
    EXPECT_FALSE(recognizer->knows(u"de-DE"_s));
    EXPECT_FALSE(recognizer->knows({}));
    EXPECT_FALSE(SphinxRecognizer(u"/nonexistent"_s).knows(u"en-US"_s));
}

TEST(SpeechRecognizerTest, JoinsWhatIsSaidBetweenPauses)
{
    const auto recognizer = SpeechRecognizer::forThisDesktop();
    Dictation dictation(*recognizer);
    dictation.session->add(speech() + silence(2000));
    await(happened(dictation.session.get(), &SpeechSession::heard, 30s));
    dictation.session->add(speech());
    dictation.session->finish();
    // A second finish() must not end the session twice. The count is checked below, after another
    // session has run.
    dictation.session->finish();
    EXPECT_EQ(dictation.text(), words + ' '_L1 + words);
    EXPECT_EQ(dictation.heard.value(0), words);

    Dictation quiet(*recognizer);
    quiet.session->add(silence(500));
    quiet.session->finish();
    EXPECT_EQ(quiet.text(), QString());
    EXPECT_EQ(dictation.ended.size(), 1);
}

TEST(SpeechRecognizerTest, EndsAtAPauseWhenAskedTo)
{
    const auto recognizer = SpeechRecognizer::forThisDesktop();
    Dictation question(*recognizer, SpeechRecognizer::End::atPause);
    // Silence before the first word must not end the session, nor must the 500 ms after the
    // speech. Another 1000 ms do, without finish().
    question.session->add(silence(3000) + speech() + silence(500));
    await(happened(question.session.get(), &SpeechSession::heard, 30s));
    EXPECT_TRUE(question.ended.isEmpty());
    question.session->add(silence(1000));
    EXPECT_EQ(question.text(), words);
}

TEST(SpeechRecognizerTest, KeepsSessionsApart)
{
    const auto recognizer = SpeechRecognizer::forThisDesktop();
    Dictation first(*recognizer);
    Dictation second(*recognizer);
    first.session->add(speech());
    second.session->add(speech());
    await(happened(second.session.get(), &SpeechSession::heard, 30s));
    // Deletes a session that has speech but wasn't finished. It must not report an end or disturb
    // the others.
    first.session.reset();

    Dictation third(*recognizer);
    third.session->add(speech());
    third.session->finish();
    second.session->finish();
    EXPECT_EQ(third.text(), words);
    EXPECT_EQ(second.text(), words);
    EXPECT_TRUE(first.ended.isEmpty());
}
