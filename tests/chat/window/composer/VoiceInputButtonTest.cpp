/*
 * Drives the voice button in the two places that have one, the chat composer and the follow-up
 * row, with a scripted microphone and speech recognizer. A click starts listening, heard words
 * appear after the draft, and the recognizer's final text either is sent as a question or stays in
 * the field. The tests emit the session signals themselves, so they decide the order of sound,
 * words and end. The scripted services are installed once and shared, so values set on them last
 * from one test to the next.
 */
#include "chat/window/composer/VoiceInputButton.h"

#include "chat/explanation/FollowUpRow.h"
#include "chat/window/composer/ChatInputView.h"
#include "chat/window/composer/Composer.h"
#include "platform/VoiceRecording.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/Recordings.h"
#include "support/ScriptedMicrophone.h"
#include "support/ScriptedSecretStore.h"
#include "support/ScriptedSpeechRecognizer.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QToolTip>

using namespace Qt::StringLiterals;

class VoiceInputButtonTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        microphone = install<Microphone, ScriptedMicrophone>();
        recognizer = install<SpeechRecognizer, ScriptedSpeechRecognizer>();
    }

    // Replaces the zero bytes with ones so that the recording isn't pure silence, which is what
    // the test of a muted microphone sends. A short stretch of real silence follows.
    static void record(int milliseconds)
    {
        Q_EMIT microphone->session->recorded(Recordings::silence(milliseconds).replace('\0', '\1'));
        Q_EMIT microphone->session->recorded(Recordings::silence(20));
    }
    // sendEvent delivers the key directly and returns when it is handled, so the field needs no
    // focus.
    static void pressKey(QWidget* field, Qt::Key key, const QString& text = {})
    {
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, text);
        QApplication::sendEvent(field, &event);
    }

    static inline ScriptedMicrophone* microphone;
    static inline ScriptedSpeechRecognizer* recognizer;
};

TEST_F(VoiceInputButtonTest, SendsDictatedQuestionsOnce)
{
    Composer chat;
    FollowUpRow explanation;
    QStringList sent;
    QObject::connect(&chat, &Composer::questionAsked, [&](const QString& question) { sent += question; });
    // Calls back into the row while its signal is still being emitted. The question must not be
    // asked a second time because of that.
    QObject::connect(&explanation, &FollowUpRow::asked, [&](const QString& question) {
        sent += question;
        explanation.showLoading(true);
        explanation.resume();
    });
    // The two fields keep their text in different properties, so the property name goes along with
    // each field.
    const std::tuple<QWidget*, QWidget*, const char*> windows[] = {
        {&chat, chat.findChild<ChatInputView*>(), "plainText"},
        {&explanation, explanation.findChild<QLineEdit*>(), "text"},
    };
    for (const auto& [window, field, property] : windows) {
        auto* const button = window->findChild<VoiceInputButton*>();
        // Starting a dictation replaces the recognizer's current session. The button's own session
        // is put back so that the final text below is still emitted by that one.
        const auto dictate = [] {
            const QPointer<ScriptedSpeechSession> own = recognizer->session;
            const VoiceRecording dictation(u"en-US"_s, SpeechRecognizer::End::onRequest);
            recognizer->session = own;
        };
        // Ten seconds without a word must stop the microphone, once the recognizer has caught up
        // with the sound.
        const auto waitInVain = [] {
            record(10'000);
            Q_EMIT recognizer->session->caughtUp();
            turnEventLoop();
            EXPECT_FALSE(microphone->session->isRunning);
        };
        // The word arrives after ten seconds of sound, but before the recognizer has caught up, so
        // it still counts and the question is sent.
        const auto hearLate = [] {
            record(10'000);
            Q_EMIT recognizer->session->heard(u"why"_s);
            Q_EMIT recognizer->session->caughtUp();
        };
        // For "typed", the field goes from "draft" to "draft why" to "draft whyx". The key press
        // ends the voice input, so the final "Why so?" neither replaces the text nor is sent. In
        // "ten seconds" the late "Hm." is kept in the field but not sent, as no word was heard in
        // time.
        const struct
        {
            const char* name;
            QString heard;
            std::function<void()> then;
            QString whole; ///< the speech recognizer's final text
            // The questions expected from this case alone, as the outer list is cleared before
            // each case.
            QStringList sent;
            QString left;
        } cases[] = {
            {"pause", u"why"_s, [] {}, u"Why so?"_s, {u"draft Why so?"_s}, {}},
            {"second click", u"why"_s, [&] { button->click(); }, u"Why so?"_s, {u"draft Why so?"_s}, {}},
            {"no word", {}, [&] { button->click(); }, {}, {}, u"draft"_s},
            {"ten seconds", {}, waitInVain, u"Hm."_s, {}, u"draft Hm."_s},
            {"slow recognizer", {}, hearLate, u"Why so?"_s, {u"draft Why so?"_s}, {}},
            {"typed", u"why"_s, [&] { pressKey(field, Qt::Key_X, u"x"_s); }, u"Why so?"_s, {}, u"draft whyx"_s},
            {"sent by hand", u"why"_s, [&] { pressKey(field, Qt::Key_Return); }, u"Why so?"_s, {u"draft why"_s}, {}},
            {"closed", {}, [&] { window->close(); }, u"Why so?"_s, {}, u"draft"_s},
            {"dictation", u"why"_s, dictate, u"Dear Anna"_s, {}, u"draft why"_s},
            {"unplugged",
             u"why"_s,
             [] { Q_EMIT microphone->session->failed(u"Gone."_s); },
             u"Why?"_s,
             {},
             u"draft Why?"_s},
        };
        for (const auto& [name, heard, then, whole, wanted, left] : cases) {
            SCOPED_TRACE(window->metaObject()->className() + std::string(": ") + name);
            sent.clear();
            // Undoes the loading state that the handler above sets when the row asks a question.
            explanation.showLoading(false);
            // Needed again after the case that closes the window.
            window->show();
            field->setProperty(property, u"draft"_s);
            button->click();
            ASSERT_TRUE(button->isListening());
            EXPECT_EQ(recognizer->end, SpeechRecognizer::End::onPause);
            // Remembers the button's session, because the dictation case starts another recording
            // before the final check.
            const QPointer<ScriptedMicrophoneSession> running = microphone->session;
            record(500);
            if (!heard.isEmpty())
                Q_EMIT recognizer->session->heard(heard);
            // Words show up while listening goes on, separated from the draft by a space.
            EXPECT_EQ(field->property(property).toString(), heard.isEmpty() ? u"draft"_s : u"draft "_s + heard);

            then();
            Q_EMIT recognizer->session->ended(whole);
            EXPECT_EQ(sent, wanted);
            EXPECT_EQ(field->property(property).toString(), left);
            EXPECT_FALSE(running->isRunning || button->isListening());
        }
    }
}

TEST_F(VoiceInputButtonTest, ReportsAMutedMicrophone)
{
    FollowUpRow row;
    row.show();
    auto* const button = row.findChild<VoiceInputButton*>();
    button->click();
    Q_EMIT microphone->session->recorded(Recordings::silence(1500));
    EXPECT_EQ(QToolTip::text(), qtTrId("microphone.silent"));
    EXPECT_TRUE(button->isListening());
    // Hides the first message so that the next check can only pass if the click shows it again.
    QToolTip::hideText();
    button->click();
    EXPECT_EQ(QToolTip::text(), qtTrId("microphone.silent"));
    // The second click only asks for the end. The session is over when the recognizer reports its
    // final text, here an empty one.
    Q_EMIT recognizer->session->ended({});
}

TEST_F(VoiceInputButtonTest, ExplainsWhyItIsDisabled)
{
    FollowUpRow row;
    auto* const button = row.findChild<VoiceInputButton*>();
    recognizer->installCommand = u"fetch-speech english"_s;
    // A microphone problem is reported even if a language is installed. Without a language, the
    // tooltip names the command that installs one.
    const struct
    {
        QString microphone;
        QStringList languages;
        QString toolTip;
    } cases[] = {
        {u"None."_s, {u"en-US"_s}, u"None."_s},
        {{}, {}, qtTrId("audio.error.recognizerUnavailable").arg(u"fetch-speech english")},
        {{}, {u"en-US"_s}, u"Voice Input"_s},
    };
    // Each case changes the services before the row is shown and hides it afterwards, so that
    // showing it has to update the button. The working case comes last and leaves the shared
    // services usable.
    for (const auto& [problem, languages, toolTip] : cases) {
        microphone->problemMessage = problem;
        recognizer->languages = languages;
        row.show();
        EXPECT_EQ(button->toolTip(), toolTip);
        EXPECT_EQ(button->isEnabled(), toolTip == u"Voice Input"_s);
        row.hide();
    }
}
