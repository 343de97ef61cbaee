/*
 * Checks what the program learns about its user, and from which sources. The areas are connected
 * as in the running program, so a test only has to copy a text, emit a signal or leave a chat, and
 * then looks at what was learned or what the model was asked. A local HTTP server plays the model.
 */
#include "app/Connections.h"
#include "chat/ChatController.h"
#include "chat/ChatHistoryStore.h"
#include "clipboard/ClipboardHistoryStore.h"
#include "dictation/AudioManager.h"
#include "memory/MemoryFixture.h"
#include "rewrite/RewriteController.h"
#include "support/ScriptedHistoryChord.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedStatusItem.h"
#include "support/UseModel.h"

/// Connects the areas as the program does.
class LearningTest : public MemoryFixture
{
protected:
    static void SetUpTestSuite()
    {
        MemoryFixture::SetUpTestSuite();
        install<KeyWatcher, ScriptedKeyWatcher>();
        install<StatusItem, ScriptedStatusItem>();
        install<HistoryChord, ScriptedHistoryChord>();
        // Static and never deleted, because the connections refer to it and last for all tests.
        static auto* const audioManager = new AudioManager;
        connectAreas(*audioManager);
    }
};

TEST_F(LearningTest, LearnsFromNewlyCopiedText)
{
    settings.clipboardStyleLearningEnabled.set(true);
    settings.casualName.set(u"Bob"_s);
    // The same long text is added twice. As code it teaches nothing; as text it reveals the
    // greeting, so only the content type makes the difference.
    ClipboardItem item{.content = u"Dear Ann,\n"_s + QString(300'000, u'x') + u"\nBob"_s,
                       .contentType = ClipboardContentType::code,
                       .sourceAppBundleId = u"com.apple.mail"_s};
    ClipboardHistoryStore::shared().add(item);
    EXPECT_EQ(takeLearned(), QStringList());
    item.contentType = ClipboardContentType::text;
    ClipboardHistoryStore::shared().add(item);
    EXPECT_EQ(takeLearned(), QStringList{u"Preferred greeting: Dear Ann,"_s});
    // The worker must not outlive the test.
    workers().waitForDone();
}

TEST_F(LearningTest, LearnsAStyleAfterFiveRewrites)
{
    // The signal stands for a finished rewrite, so no model is needed. The fifth one completes the
    // habit.
    for (int use = 0; use < 5; ++use)
        Q_EMIT RewriteController::shared().rewritten(RewriteAction::concise);
    EXPECT_EQ(takeLearned(), QStringList{u"Frequently uses 'Concise' rewrite style"_s});
}

TEST_F(LearningTest, DoesNotLearnFromBriefings)
{
    HttpServer model;
    // The model finds nothing to learn, since only the request sent to it matters here.
    model.answer("/api/generate", R"({"response": "[]", "done": true})");
    useModel(model);
    using enum ChatMessage::Role;
    // The unsolicited pair sits between ordinary messages. Cobol has the user's role too, so the
    // role alone isn't enough to decide what to learn from.
    Q_EMIT ChatController::shared().conversationLeft(
        {{user, u"I use Rust"_s},
         {assistant, u"Good"_s},
         {.role = user, .content = u"I sell Cobol"_s, .isUnsolicited = true},
         {.role = assistant, .content = u"Soon"_s, .isUnsolicited = true},
         {user, u"Why?"_s}});
    // The request is sent some time after the signal. The assertion also protects the back() calls
    // below from an empty list.
    ASSERT_TRUE(
        waitUntil([&] { return !model.requests().empty() && model.requests().back().path == "/api/generate"; }));
    EXPECT_TRUE(model.requests().back().body.contains("Rust"));
    EXPECT_FALSE(model.requests().back().body.contains("Cobol"));
}

TEST_F(LearningTest, LearnsOnlyFromTypedMessages)
{
    HttpServer model;
    model.answer("/api/generate",
                 R"({"response": "[{\"category\": \"techStack\", \"content\": \"Uses Rust\"}]", "done": true})");
    useModel(model);
    // With a fact already stored, the prompt has something to leave out: known facts must not be
    // learned again as if the user had just typed them.
    store.save({.content = u"Known before"_s});
    using enum ChatMessage::Role;
    const ChatConversation earlier{
        .messages = {{.role = user, .content = u"I use Rust"_s, .attachments = {{u"a.txt"_s, u"An attached file"_s}}},
                     {assistant, u"Good"_s},
                     {user, u"Why?"_s},
                     {assistant, u"So"_s}}};
    ChatHistoryStore::shared().save(earlier);
    ChatController::shared().loadConversation(earlier.id);
    // Starting a new chat leaves the loaded one, and that is what sets off the learning.
    ChatController::shared().showNewChat();

    ASSERT_TRUE(waitUntil([&] { return !store.search(u"Uses Rust"_s).isEmpty(); }));
    const QByteArray prompt = model.requests().back().body;
    EXPECT_TRUE(prompt.contains("user: I use Rust"));
    EXPECT_FALSE(prompt.contains("attached") || prompt.contains("Known facts about the user")) << prompt.toStdString();
}
