/*
 * Adds a folder of notes through the settings and checks that matching passages reach the model,
 * both for a chat question and for a dictation into a code editor. The real windows are driven
 * with xdotool and pressed keys, while a scripted model records the prompts. Everything runs twice
 * with the same home, and the second run has to manage with what the first one stored.
 */
#include "base/Files.h"
#include "base/process/Process.h"
#include "e2e/User.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/Recordings.h"
#include "support/ScriptedOllama.h"
#include "support/SoundServer.h"

#include <csignal>
#include <QPlainTextEdit>

using namespace Qt::StringLiterals;

class KnowledgeTest : public testing::Test
{
protected:
    // Compares only the start of the title, so a window may append more to it.
    static bool becomesActive(const QString& title)
    {
        return waitUntil(
            [&] { return output(u"xdotool"_s, {u"getactivewindow"_s, u"getwindowname"_s}).startsWith(title); });
    }

    // The expected count fits the test's two short files, one chunk for each.
    void addFolder(const QString& name)
    {
        ASSERT_TRUE(user.openSettings(u"Knowledge"_s));
        ASSERT_TRUE(user.click(u"Enabled"_s));
        ASSERT_TRUE(user.click(u"Add"_s));
        ASSERT_TRUE(becomesActive(u"Select files or folders"_s));
        output(u"xdotool"_s, {u"type"_s, name + u'\r'});
        ASSERT_TRUE(user.sees(u"1 source, 2 chunks indexed"_s));
    }

    void askInTheChat(const QString& question)
    {
        ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
        ASSERT_TRUE(user.click(u"Ask AI"_s));
        ASSERT_TRUE(becomesActive(u"Quorin Chat"_s));
        output(u"xdotool"_s, {u"type"_s, question + u'\r'});
    }

    /// Dictates "go forward ten meters." Only in a code editor does such a short message get passages.
    void dictate()
    {
        QPlainTextEdit field;
        field.setWindowTitle(u"main.py"_s);
        field.show();
        ASSERT_TRUE(becomesActive(u"main.py"_s));
        // Makes the window pass for the editor Kate.
        output(u"xdotool"_s, {u"set_window"_s, u"--class"_s, u"kate"_s, QString::number(field.winId())});
        fingers.press({"Control_R", "Shift_L"});
        // Speech played before the program records would be lost, so this waits until the sound
        // server lists its stream.
        ASSERT_TRUE(waitUntil([] {
            return await(runProcess({u"pactl"_s, {u"list"_s, u"source-outputs"_s}})).output.contains("Quorin");
        }));
        await(sound.play(Recordings::goForward));
        fingers.release();
        // The field is gone when this method returns, so the text has to arrive first.
        ASSERT_TRUE(waitUntil([&] { return !field.toPlainText().isEmpty(); }));
    }

    /// Expects this passage once, and no others, in the next prompt with these words.
    void expectPassage(const QString& text, const QString& passage)
    {
        QStringList prompts;
        ASSERT_TRUE(waitUntil([&] {
            // Skips the prompts that earlier calls have covered. Otherwise, the second run could
            // pass with a prompt from the first, as both use the same words.
            prompts = ollama.sent("/api/generate", u"prompt").sliced(m_seen).filter(text, Qt::CaseInsensitive);
            prompts.removeIf(
                [](const QString& prompt) { return prompt.contains(u"\n\nAnswer: "_s); }); // about an answer
            return !prompts.isEmpty();
        }));
        m_seen = ollama.sent("/api/generate", u"prompt").size();
        // Each passage is introduced by this mark, so a count of 1 rules out further passages, and
        // the next line tells whether it's the right one.
        EXPECT_EQ(prompts.first().count(u"] From "), 1) << prompts.first().toStdString();
        EXPECT_EQ(prompts.first().count(passage), 1) << prompts.first().toStdString();
    }

    SoundServer sound; // the program finds it through the environment, so it comes first
    ScriptedOllama ollama;
    Program quorin;
    User user{quorin};
    Fingers fingers;

private:
    qsizetype m_seen = 0;
};

TEST_F(KnowledgeTest, UsesAddedFoldersInChatAndDictation)
{
    const QString roses = u"Our roses bloom in June."_s;
    const QString well = u"The well lies ten meters forward."_s;
    writeFile(quorin.home() + u"/notes/garden.md"_s, roses.toUtf8());
    writeFile(quorin.home() + u"/notes/ways/well.txt"_s, well.toUtf8());
    quorin.useOllama(ollama.server.url(), {{u"useEnglishSpeechRecognition"_s, true}});

    for (const bool isFirstRun : {true, false}) {
        quorin.start();
        // Adding the folder again would hide that the program had forgotten it.
        if (isFirstRun)
            ASSERT_NO_FATAL_FAILURE(addFolder(u"notes"_s));
        ASSERT_NO_FATAL_FAILURE(askInTheChat(u"when do roses bloom"_s));
        expectPassage(u"when do roses bloom"_s, roses);
        ASSERT_NO_FATAL_FAILURE(dictate());
        expectPassage(u"go forward"_s, well);
        kill(pid_t(quorin.processId()), SIGTERM);
        ASSERT_TRUE(quorin.hasEnded());
    }
}
