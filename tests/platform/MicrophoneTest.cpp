/*
 * Records from a sound server that the tests control, through the recorder program that
 * LinuxMicrophone starts. A Recording collects the samples and failures that its session signals,
 * and the tests compare them after playing speech, stopping, or breaking the server in several
 * ways. Failures are compared as whole lists, so a second message for the same problem would also
 * fail a test.
 */
#include "platform/linux/microphone/LinuxMicrophone.h"
#include "support/Await.h"
#include "support/Recordings.h"
#include "support/SoundServer.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {

const QString& speech = Recordings::goForward;

/// A recording, and everything that it has sent.
struct Recording
{
    std::unique_ptr<MicrophoneSession> session = LinuxMicrophone().begin();
    QByteArray samples;
    QStringList failures;

    // The connected functions keep a pointer to this object, so a Recording has to stay where it
    // was created.
    Recording()
    {
        QObject::connect(session.get(), &MicrophoneSession::recorded,
                         [this](const auto& newSamples) { samples += newSamples; });
        QObject::connect(session.get(), &MicrophoneSession::failed, [this](const auto& text) { failures += text; });
    }

    // Waits for samples that arrive after this call. Those that came earlier don't count.
    bool begins() { return await(happened(session.get(), &MicrophoneSession::recorded, patience)); }
    // Looks at the collected failures first, because waiting for the signal would miss one that
    // was sent before this call.
    bool fails() { return !failures.isEmpty() || await(happened(session.get(), &MicrophoneSession::failed, patience)); }

    // Reads the bytes as signed 16-bit samples, two bytes each, and returns the highest. There has
    // to be at least one sample, so begins() must have succeeded before.
    int loudest() const
    {
        const auto* first = reinterpret_cast<const qint16*>(samples.constData());
        return *std::max_element(first, first + samples.size() / 2);
    }
};

} // namespace

TEST(MicrophoneTest, RecordsFromStartToStop)
{
    SoundServer server;
    Recording recording;
    Recording other;
    ASSERT_TRUE(recording.begins() && other.begins());
    EXPECT_EQ(recording.loudest(), 0);

    other.session->stop();
    // The size is taken right after stopping, so any samples that came later would show up in the
    // comparison below.
    const qsizetype heardByOther = other.samples.size();
    await(server.play(speech));
    recording.session->stop();
    const qsizetype recordedSize = recording.samples.size();
    // The recording began before the speech and ended after it, so it can't be shorter.
    EXPECT_GE(recordedSize, QFile(speech).size());
    EXPECT_GT(recording.loudest(), 5000);

    EXPECT_EQ(other.samples.size(), heardByOther);
    EXPECT_TRUE(staysSo([&] { return recording.samples.size() == recordedSize; }, 100ms));
    EXPECT_TRUE(recording.failures.isEmpty() && other.failures.isEmpty());
}

TEST(MicrophoneTest, CanBeDestroyedWhileRecording)
{
    const SoundServer server;
    Recording recording;
    // Destroys the session from within its own signal, so the session must not touch its members
    // after sending samples.
    QObject::connect(recording.session.get(), &MicrophoneSession::recorded, [&] { recording.session.reset(); });
    await(happened(recording.session.get(), &QObject::destroyed, patience));
    EXPECT_FALSE(recording.session);
}

TEST(MicrophoneTest, NoticesWhenTheDeviceStops)
{
    SoundServer server;
    Recording recording;
    ASSERT_TRUE(recording.begins());
    server.hang();
    ASSERT_TRUE(recording.fails());
    EXPECT_EQ(recording.failures, QStringList(qtTrId("microphone.unusable")));
}

TEST(MicrophoneTest, ExplainsRecordingFailures)
{
    // The recorder's messages look quite different in Hungarian. Any locale except C makes it translate them.
    QFile::link(u"/usr/lib/locale/C.utf8"_s, QDir::home().filePath(u"hu_HU.utf8"_s));
    // The C library looks for locales in this folder, where the link makes the C locale pass for a
    // Hungarian one. The recorder inherits both variables, so they have to be set before the first
    // recording.
    qputenv("LOCPATH", QDir::homePath().toUtf8());
    qputenv("LC_ALL", "hu_HU.UTF-8");
    SoundServer server;
    Recording unplugged;
    // The recording has to run before the microphone disappears, as the failure of a running one
    // is tested here. Recordings that start without a microphone follow below.
    ASSERT_TRUE(unplugged.begins());
    EXPECT_EQ(await(LinuxMicrophone().problem()), QString());
    server.unplugMicrophone();
    EXPECT_EQ(await(LinuxMicrophone().problem()), qtTrId("microphone.missing"));
    ASSERT_TRUE(unplugged.fails());
    EXPECT_EQ(unplugged.failures, QStringList(qtTrId("microphone.missing")));

    Recording withoutMicrophone;
    ASSERT_TRUE(withoutMicrophone.fails());
    EXPECT_EQ(withoutMicrophone.failures, QStringList(qtTrId("microphone.missing")));

    // The microphone is still missing here, but a server that doesn't answer can't say so, which
    // is why the message changes.
    server.hang();
    Recording unanswered;
    ASSERT_TRUE(unanswered.fails());
    EXPECT_EQ(unanswered.failures, QStringList(qtTrId("microphone.unusable")));

    server.end();
    EXPECT_EQ(await(LinuxMicrophone().problem()), qtTrId("microphone.unusable"));
    Recording withoutServer;
    ASSERT_TRUE(withoutServer.fails());
    EXPECT_EQ(withoutServer.failures, QStringList(qtTrId("microphone.unusable")));

    const QByteArray path = qgetenv("PATH");
    // Without a usable PATH, the recorder can't be found. The checks below don't end the test when
    // they fail, so PATH is restored for later tests in any case.
    qputenv("PATH", "/nonexistent");
    Recording withoutRecorder;
    EXPECT_TRUE(withoutRecorder.fails());
    EXPECT_EQ(withoutRecorder.failures, QStringList(qtTrId("microphone.recorderMissing")));
    qputenv("PATH", path);
}
