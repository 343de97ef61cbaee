/*
 * Runs a ChatController through its public calls and compares what a window would show, what the
 * history store keeps and what the model was asked. A test scripts the model's replies first,
 * either as HTTP answers of a local server or through a ScriptedModel that plays a paired
 * computer, then asks and waits until the controller isn't busy. The fixture's members are new for
 * each test, but settings, service factory, prompt enrichers and usage records are shared by the
 * whole process. So SetUp selects the server again, and tests that install enrichers remove them
 * at their end.
 */
#include "chat/ChatController.h"

#include "ai/AIServiceFactory.h"
#include "ai/prompts/LanguageHelper.h"
#include "ai/prompts/PromptEnrichers.h"
#include "ai/secrets/SecretScanningError.h"
#include "ai/usage/UsageTrackingStore.h"
#include "base/Json.h"
#include "chat/ChatActions.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedModel.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"
#include "support/UseModel.h"

#include <gmock/gmock.h>
#include <QKeyEvent>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// The leading space belongs to the expected text, because the sentence is compared as the
// continuation of a longer prompt.
const QString plainFormulas =
    u" Write formulas as plain text with symbols like × and √, unless the user asked for LaTeX."_s;

/// What the user sees, according to the signals that a window gets.
struct Window
{
    // The lambdas keep the address of this object and of the controller, so a Window can't be
    // copied or moved once it's connected.
    explicit Window(ChatController& chat)
    {
        // Rebuilds the whole list, and takes over the pending answer too: a chat that is opened
        // while its answer is still streaming has to show the pieces that came before.
        QObject::connect(&chat, &ChatController::conversationChanged, [&] {
            messages.clear();
            for (const ChatMessage& message : chat.conversation().messages)
                messages.append(message.content);
            growing = chat.pendingAnswer();
        });
        // Appends without looking at the conversation, so the list can hold more than is saved,
        // such as errors and notices. After a question is blocked for secrets, it's still listed
        // here although the conversation is empty.
        QObject::connect(&chat, &ChatController::messageAdded,
                         [this](const ChatMessage& message) { messages.append(message.content); });
        QObject::connect(&chat, &ChatController::answerExtended, [this](const QString& piece) { growing += piece; });
        // When an answer ends, there's nothing pending anymore, which clears the growing text.
        // Without this, the finished answer would be both in the list and in the growing text.
        QObject::connect(&chat, &ChatController::busyChanged, [&] { growing = chat.pendingAnswer(); });
        QObject::connect(&chat, &ChatController::windowRequested, [this] { ++timesWanted; });
    }

    QStringList messages;
    QString growing;
    int timesWanted = 0;
};

QStringList contents(const ChatConversation& conversation)
{
    QStringList contents;
    for (const ChatMessage& message : conversation.messages)
        contents.append(message.content);
    return contents;
}

class ChatControllerTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { install<SecretStore, ScriptedSecretStore>(); }

    // Also undoes what pair() did in an earlier test, as the chosen provider is a shared setting
    // that outlives the fixture.
    void SetUp() override { useModel(model); }

    // Builds one line of a streamed reply. The stream has one JSON object per line, so the newline
    // is what completes a piece: piece("is", true) is an object with the response "is" and done
    // set to true, then a line break.
    static QByteArray piece(const char* text, bool isLast = false)
    {
        return Json::compact(QJsonObject{{u"response"_s, QString::fromUtf8(text)}, {u"done"_s, isLast}}) + '\n';
    }
    // The index counts all requests that the server got, starting at 0, and not only the
    // questions. Ask for a request only after it arrived, because at() doesn't accept an index
    // past the end.
    QString prompt(size_t request) const
    {
        return Json::parseObject(model.requests().at(request).body)[u"prompt"].toString();
    }

    /// The prompt is too long for the model. Quorin first tries another context length.
    void refuseAsTooLong()
    {
        // One refusal only leads to the second attempt, so it takes two to make a prompt fail. A
        // test that wants two different prompts refused calls this twice.
        for (int attempt = 0; attempt < 2; ++attempt)
            model.answer("/api/generate", R"({"error": "the input length exceeds the context length"})", 400);
    }

    /// Waits until there's no unfinished answer in the visible conversation.
    void waitForAnswer()
    {
        // A failed ASSERT_TRUE only leaves this helper, not the test that called it, so after a
        // timeout the test goes on and its later checks may fail as well.
        ASSERT_TRUE(waitUntil([&] { return !chat.isBusy(); }));
    }
    // Only for answers that end by themselves. Tests that look at an unfinished answer call
    // handleFollowUp directly, since this would wait for an end that they have yet to trigger.
    void ask(const QString& question, const QList<ChatAttachment>& attachments = {})
    {
        chat.handleFollowUp(question, attachments);
        waitForAnswer();
    }

    // The store is shared and counts the whole day, so only the difference between two calls says
    // something about a test. Flushing first includes usage that is still waiting to be recorded.
    static qint64 recordedRequests()
    {
        UsageTrackingStore::shared().flush();
        const QDate today = QDate::currentDate();
        return UsageTrackingStore::shared().total(today, today).requests;
    }

    /// Pairs Quorin with another computer, whose model always gives this answer.
    std::shared_ptr<ScriptedModel> pair(const QString& answer)
    {
        // The reply is a function, so a test can replace it later through the returned pointer,
        // for example with one that throws.
        const auto paired =
            std::make_shared<ScriptedModel>([answer] { return AIReply{.text = answer}; }, AIProvider::quorinRemote);
        // The factory's function holds a share of the model, which keeps it alive even when a test
        // ignores the returned pointer. The computer is set before its provider is selected, so
        // there's already a service to create when the setting changes.
        AIServiceFactory::setRemoteComputer({.createService = [paired] { return paired; }});
        Settings::shared().aiProvider.set(int(AIProvider::quorinRemote));
        turnEventLoop();
        return paired;
    }

    // The order matters: members are built from top to bottom and destroyed in reverse, and the
    // keychain, the history, the controller and the window are each built from members above them.
    HttpServer model;
    QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    ChatHistoryStore history{folder.path(), keychain};
    ChatController chat{history};
    Window window{chat};
};
} // namespace

TEST_F(ChatControllerTest, StreamsAndSavesAnswers)
{
    const qint64 recordedBefore = recordedRequests();
    // The reply stays open after this piece, which lets the test look at the answer while it
    // grows. The thinking part is visible then, and is removed only from the finished answer.
    HttpServer::Answer& answer = model.on("/api/generate").send(piece("<think>A city.</think>Par"));
    chat.handleFollowUp(u"Capital of France?"_s);
    ASSERT_TRUE(waitUntil([&] { return !window.growing.isEmpty(); }));
    EXPECT_EQ(window.growing, u"<think>A city.</think>Par"_s);
    answer.send(piece("is", true)).finish();
    waitForAnswer();
    EXPECT_THAT(window.messages, ElementsAre(u"Capital of France?"_s, u"Paris"_s));

    const ChatConversation stored = history.records().value(0);
    EXPECT_EQ(contents(stored), window.messages);
    EXPECT_EQ(stored.messages[1].modelName, u"llama3.2"_s);
    // Two pieces of one stream count as a single request.
    EXPECT_EQ(recordedRequests(), recordedBefore + 1);
    // The question is the server's second request, hence index 1. It comes last in the prompt,
    // after the instructions on formulas, language and actions.
    EXPECT_TRUE(prompt(1).endsWith(plainFormulas + u' ' + LanguageHelper::languageInstruction.toString() +
                                   ChatActions::instruction({}) + u"\n\nQuestion: Capital of France?"_s));
}

TEST_F(ChatControllerTest, IncludesEarlierMessagesInFollowUps)
{
    model.answer("/api/generate", piece("A plan.", true));
    ask(u"What is this?"_s, {{u"a.txt"_s, u"Step 1"_s}, {u"b.md"_s, u"Step 2"_s}});
    const ChatConversation first = history.records().value(0);
    // The visible and saved text has only the names of the files. Their contents are kept apart
    // from it and show up in the next prompt.
    const QString question = u"What is this?\n[Attached: a.txt, b.md]"_s;
    EXPECT_THAT(contents(first), ElementsAre(question, u"A plan."_s));

    // Changing the model in the middle of a chat means that the new one knows nothing yet, so its
    // first prompt must contain all that was said, with the contents of both files.
    const auto paired = pair(u"Tomorrow."_s);
    ask(u"When?"_s);
    EXPECT_TRUE(paired->prompts.first().endsWith(
        u"\n\nQuestion: What is this?\n\n--- Attached Files ---\n\n### File: a.txt\nStep 1\n\n### File: b.md\nStep 2\n"
        "--- End of Attached Files ---\n\nAnswer: A plan.\n\nQuestion: When?"_s));
    const ChatConversation second = history.records().value(0);
    EXPECT_EQ(history.records().size(), 1);
    EXPECT_THAT(contents(second), ElementsAre(question, u"A plan."_s, u"When?"_s, u"Tomorrow."_s));
    // The follow-up extends the same record: what was saved before it stays equal, and so does the
    // creation time.
    EXPECT_EQ(second.messages.first(2), first.messages);
    EXPECT_EQ(second.createdAt, first.createdAt);
}

TEST_F(ChatControllerTest, SavesPartialAnswersWhenStopped)
{
    // This reply is never finished, so only endAnswer can end it.
    model.on("/api/generate").send(piece("Once upon a time"));
    chat.handleFollowUp(u"A long story?"_s);
    ASSERT_TRUE(waitUntil([&] { return !window.growing.isEmpty(); }));
    chat.endAnswer();
    EXPECT_FALSE(chat.isBusy());
    // Stopping has to close the connection too, or the model would go on writing for nobody.
    EXPECT_TRUE(model.waitUntilDisconnected());
    EXPECT_THAT(window.messages, ElementsAre(u"A long story?"_s, u"Once upon a time"_s));
    EXPECT_EQ(contents(history.records().value(0)), window.messages);

    // The user can find a dictated question again, and stop its answer.
    for (void (ChatController::*leave)() : {&ChatController::leave, &ChatController::showNewChat}) {
        // The server accepts the request but sends nothing, so there's no partial text to save
        // when the answer is stopped.
        model.on("/api/generate");
        await(chat.answerDictatedQuestion(u"And a longer one?"_s));
        (chat.*leave)();
        // The latest chat comes first in the history, so this is the dictated question that was
        // just left. Its answer still runs, which is why the controller is busy again as soon as
        // the chat is visible.
        chat.loadConversation(history.records().value(0).id);
        EXPECT_TRUE(chat.isBusy());
        chat.endAnswer();
        EXPECT_TRUE(model.waitUntilDisconnected());
        // Stopping a dictated question before any text arrived removes its chat. Only the long
        // story from above remains, in both rounds of the loop.
        EXPECT_EQ(history.records().size(), 1) << "the user may have wanted it as text";
    }
}

TEST_F(ChatControllerTest, KeepsDictatedQuestionsWithoutAnAnswer)
{
    refuseAsTooLong();
    await(chat.answerDictatedQuestion(u"A long story?"_s));
    waitForAnswer();
    // An answer that fails, unlike one that the user stops, leaves the dictated question in the
    // history. If nothing had been saved, value(0) would give an empty conversation and this
    // comparison would fail.
    EXPECT_THAT(contents(history.records().value(0)), ElementsAre(u"A long story?"_s));
}

TEST_F(ChatControllerTest, DropsOldestMessagesFromLongChats)
{
    const auto asked = [&](const QString& question) {
        ask(question);
        return prompt(model.requests().size() - 1);
    };
    // The model isn't asked anything about an answer that is only a question.
    model.answer("/api/generate", piece("Why?", true));
    // The padding shrinks from 400 to 200 to 100 characters, so the first question is longer than
    // the other two together, and leaving out the oldest text frees the most room.
    ask(u"First? "_s + QString(400, u'x'));
    ask(u"Next? "_s + QString(200, u'x'));
    ask(u"Second? "_s + QString(100, u'x'));
    refuseAsTooLong();
    // A reply that hits the length limit after a single token is not accepted as an answer: the
    // model is asked again, and only "4?" is shown. In ReportsTruncatedAnswers, a reply with the
    // same reason but without a token count is kept.
    model.answer("/api/generate", R"({"response": "The", "done": true, "done_reason": "length", "eval_count": 1})");
    model.answer("/api/generate", piece("4?", true));
    const QString shortened = asked(u"What is 2 plus 2?"_s);
    EXPECT_EQ(window.messages.last(), u"4?"_s);
    EXPECT_FALSE(shortened.contains(u"First?"_s));
    EXPECT_TRUE(shortened.contains(u"Second?"_s));
    // What was dropped stays dropped. The next prompt repeats the shortened one word for word and
    // only adds to its end, instead of starting at yet another message.
    EXPECT_TRUE(asked(u"And 3?"_s).startsWith(shortened));

    refuseAsTooLong();
    ask(QString(1000, u'x'));
    EXPECT_TRUE(window.messages.last().contains(u"too long for"_s)) << "there's nothing left to drop";
}

TEST_F(ChatControllerTest, DropsAttachmentsLastAndReportsIt)
{
    QStringList unread;
    QObject::connect(&chat, &ChatController::filesOmitted, [&](const QStringList& files) { unread = files; });
    // The model isn't asked anything about an answer that is only a question.
    model.answer("/api/generate", piece("Why?", true));
    // The file is both older and longer than the second question, so dropping by age or by size
    // would remove it first. It must still outlast the plain messages.
    ask(u"Is it in there?"_s, {{u"a.txt"_s, u"Contents "_s + QString(400, u'x')}});
    ask(u"Second? "_s + QString(200, u'x'));
    refuseAsTooLong();
    model.answer("/api/generate", piece("4?", true));
    ask(u"What is 2 plus 2?"_s);
    QString asked = prompt(model.requests().size() - 1);
    EXPECT_TRUE(asked.contains(u"Contents"_s) && !asked.contains(u"Second?"_s));
    EXPECT_THAT(unread, IsEmpty());

    // Four refusals make two prompts fail in a row. Only the third prompt, which has lost the
    // file, gets an answer, and this is when the omission is reported.
    refuseAsTooLong();
    refuseAsTooLong();
    model.answer("/api/generate", piece("5?", true));
    ask(u"And 3?"_s);
    asked = prompt(model.requests().size() - 1);
    EXPECT_FALSE(asked.contains(u"Contents"_s));
    EXPECT_THAT(unread, ElementsAre(u"a.txt"_s));

    unread.clear();
    ask(u"And in there?"_s, {{u"a.txt"_s, u"Contents"_s}});
    EXPECT_THAT(unread, IsEmpty()) << "the file is attached again";
}

TEST_F(ChatControllerTest, LimitsHowOftenTitlesAreGenerated)
{
    // Titles and answers are requested from the same server, so they're told apart by the wording
    // of the prompt.
    const auto titles = [&] {
        return std::ranges::count_if(model.requests(), [](const HttpServer::Request& request) {
            return request.body.contains("Create a brief, descriptive title");
        });
    };
    model.answer("/api/generate", piece("Yes.", true));
    ask(u"Is the quickest way from here to the sea on a sunny day the old road?"_s);
    // The title is requested after the answer, when the controller isn't busy anymore, so
    // waitForAnswer doesn't cover it.
    ASSERT_TRUE(waitUntil([&] { return titles() == 1; }));
    ask(u"And in winter?"_s);
    ask(u"And at night?"_s);
    EXPECT_EQ(titles(), 1);
    // Two more answers didn't lead to a new title, but leaving the chat does, so that the title
    // can reflect the questions added since the first one.
    chat.showNewChat();
    EXPECT_TRUE(waitUntil([&] { return titles() == 2; }));
}

TEST_F(ChatControllerTest, NamesChatsInTheBackground)
{
    model.answer("/api/generate", piece("Yes.", true));
    ask(u"Is the quickest way from here to the sea on a sunny day the old road?"_s);
    const QUuid first = chat.conversation().id;
    chat.showNewChat();
    // Doesn't wait for this answer: the title has to reach the first chat although another one is
    // visible and has a question of its own.
    chat.handleFollowUp(u"And in winter?"_s);
    // The server gives its last scripted reply again, so the title is made from "Yes." too,
    // without the period.
    EXPECT_TRUE(waitUntil([&] { return history.find(first)->aiSummary == u"Yes"; }));
}

TEST_F(ChatControllerTest, SavesInterruptedAnswersWithoutTheError)
{
    // The three questions below use up these replies in order: one breaks off after some text, one
    // fails before any text, and one succeeds.
    model.on("/api/generate").send(piece("It is")).breakOff();
    model.answer("/api/generate", R"({"error": "busy"})", 503);
    model.answer("/api/generate", piece("It is 5.", true));
    const QString error = u"_Error: Could not get response. Please try again._\n\n"_s;

    ask(u"2 + 3?"_s);
    // The question, the partial answer and the error are separate messages. Only the first two are
    // saved.
    ASSERT_EQ(window.messages.size(), 3);
    EXPECT_EQ(window.messages[1], u"It is"_s);
    EXPECT_TRUE(window.messages[2].startsWith(error));
    EXPECT_EQ(window.growing, QString());
    EXPECT_THAT(contents(history.records().value(0)), ElementsAre(u"2 + 3?"_s, u"It is"_s));

    ask(u"Well?"_s);
    // This time there's no partial text, so just the question and an error are added: 3 + 2 = 5.
    // The history gets only the question, which is why three questions can follow with a single
    // answer at the end.
    EXPECT_EQ(window.messages.size(), 5);
    ask(u"Now?"_s);
    EXPECT_THAT(contents(history.records().value(0)),
                ElementsAre(u"2 + 3?"_s, u"It is"_s, u"Well?"_s, u"Now?"_s, u"It is 5."_s));
}

TEST_F(ChatControllerTest, AddsLateAnswersToTheirChat)
{
    // The first question gets this open reply and the second one the complete reply below, so the
    // second chat is finished while the first still waits.
    HttpServer::Answer& late = model.on("/api/generate").send(piece("Bl"));
    model.answer("/api/generate", piece("Green.", true));
    chat.handleFollowUp(u"The sky?"_s);
    ASSERT_TRUE(waitUntil([&] { return !window.growing.isEmpty(); }));
    const QUuid sky = chat.conversation().id;

    chat.showNewChat();
    // Busy refers to the visible chat only. The first answer is still running in the background.
    EXPECT_FALSE(chat.isBusy());
    ask(u"Grass?"_s);
    EXPECT_THAT(window.messages, ElementsAre(u"Grass?"_s, u"Green."_s));
    const QUuid grass = chat.conversation().id;

    chat.loadConversation(sky);
    EXPECT_TRUE(chat.isBusy());
    EXPECT_THAT(window.messages, ElementsAre(u"The sky?"_s));
    // The piece arrived before the chat was left, so the controller has to remember it for each
    // chat and hand it out when the chat is opened again.
    EXPECT_EQ(window.growing, u"Bl"_s);

    chat.loadConversation(grass);
    late.send(piece("ue.", true)).finish();
    // The visible chat isn't busy, so waitForAnswer would return immediately. The history is the
    // place where the end of a background answer can be seen.
    ASSERT_TRUE(waitUntil([&] { return history.find(sky)->messages.size() == 2; }));
    EXPECT_THAT(window.messages, ElementsAre(u"Grass?"_s, u"Green."_s));
    EXPECT_EQ(contents(*history.find(grass)), window.messages);
    chat.loadConversation(sky);
    EXPECT_THAT(window.messages, ElementsAre(u"The sky?"_s, u"Blue."_s));
}

TEST_F(ChatControllerTest, DropsAnswersToDeletedChats)
{
    model.answer("/api/generate", piece("Blue.", true));
    ask(u"The sky?"_s);
    model.on("/api/generate").send(piece("Because"));
    chat.handleFollowUp(u"Why?"_s);
    ASSERT_TRUE(waitUntil([&] { return !window.growing.isEmpty(); }));
    chat.deleteConversation(chat.conversation().id);
    EXPECT_FALSE(chat.isBusy());
    EXPECT_TRUE(model.waitUntilDisconnected());
    // Watches for a while instead of checking once, because a late piece of the answer could
    // otherwise save the deleted chat again unnoticed.
    EXPECT_TRUE(staysSo([&] { return window.messages.isEmpty() && history.records().isEmpty(); }, 5ms));
}

TEST_F(ChatControllerTest, SavesQuestionsImmediately)
{
    model.on("/api/generate").send(piece("Bl"));
    chat.handleFollowUp(u"The sky?"_s);
    // The event loop hasn't run since the question was asked, so it must have been saved within
    // handleFollowUp itself.
    EXPECT_THAT(contents(history.records().value(0)), ElementsAre(u"The sky?"_s));
    ASSERT_TRUE(waitUntil([&] { return !window.growing.isEmpty(); }));
    // Saves the partial text although the server hasn't finished the reply, so that it isn't lost
    // if the program ends now.
    chat.storeUnanswered();
    EXPECT_THAT(contents(history.records().value(0)), ElementsAre(u"The sky?"_s, u"Bl"_s));
}

TEST_F(ChatControllerTest, ReportsTruncatedAnswers)
{
    model.answer("/api/generate", R"({"response": "```sh\nls", "done": true, "done_reason": "length"})");
    ask(u"A script?"_s);
    EXPECT_THAT(window.messages, ElementsAre(u"A script?"_s, u"```sh\nls"_s, qtTrId("aiService.endMissing")));
    // The notice about the missing end is only shown. The saved answer has just what the model
    // wrote, including the code block that was never closed.
    EXPECT_EQ(contents(history.records().value(0)), window.messages.first(2));
}

TEST_F(ChatControllerTest, ResendsQuestionsWithTheirAttachments)
{
    const auto paired = pair(u"A plan."_s);
    ask(u"What is this?"_s, {{u"a.txt"_s, u"Step 1"_s}});
    ask(u"And then?"_s);
    // Two questions and two answers fill the indexes 0 to 3, so the copy of the first question is
    // at 4.
    for (const int question : {0, 4}) { // the second time, it's the copy from the first time
        chat.askAgain(chat.conversation().messages.at(question));
        waitForAnswer();
    }
    // The original and both copies lead to the same prompt, so the file's contents are sent again,
    // and none of the messages in between are.
    EXPECT_EQ(paired->prompts.count(paired->prompts.first()), 3);
    EXPECT_EQ(window.messages.last(2), window.messages.first(2));
}

TEST_F(ChatControllerTest, SavesChatsAfterTheKeyringUnlocks)
{
    ScriptedSecretStore locked;
    locked.isLocked = true;
    KeychainManager itsKeychain(locked);
    const QTemporaryDir itsFolder;
    ChatHistoryStore lockedHistory(itsFolder.path(), itsKeychain);
    ChatController itsChat(lockedHistory);
    // The selected provider is shared, so this applies to the local controller as well, although
    // that was created before.
    pair(u"Blue."_s);
    await(itsChat.answerDictatedQuestion(u"The sky?"_s));
    // While the keyring is locked, the chat is available from memory.
    EXPECT_EQ(contents(lockedHistory.records().value(0)), contents(itsChat.conversation()));

    locked.unlock();
    // A second store reads the same folder anew, so it can only find the chat if unlocking alone
    // made the first store write it.
    const ChatHistoryStore next(itsFolder.path(), itsKeychain);
    EXPECT_EQ(contents(next.records().value(0)), contents(itsChat.conversation()));
}

TEST_F(ChatControllerTest, OpensTheChatForDictatedAnswers)
{
    model.on("/api/generate").send(piece("Par")).breakOff();
    // Returns once the answer has begun or is on its way, not when it's complete, so the checks
    // below see a chat that is still busy.
    await(chat.answerDictatedQuestion(u"Capital of France?"_s, u"Dear Marie"_s));
    EXPECT_EQ(window.timesWanted, 1);
    EXPECT_TRUE(chat.isBusy());
    EXPECT_EQ(history.records().size(), 1) << "Quorin may end before the answer arrives";
    waitForAnswer();
    EXPECT_EQ(window.messages.size(), 3);
    EXPECT_EQ(contents(history.records().value(0)), window.messages.first(2));
    EXPECT_TRUE(model.requests().back().body.contains("Dear Marie")) << "the question may be about the selected text";

    const auto paired = pair(u"<think>Hm.</think>Rome."_s);
    await(chat.answerDictatedQuestion(u"Capital of Italy?"_s));
    EXPECT_EQ(window.timesWanted, 2);
    EXPECT_THAT(window.messages, ElementsAre(u"Capital of Italy?"_s, u"Rome."_s));
    EXPECT_EQ(contents(history.records().value(0)), window.messages);
    // The first prompt for a dictated question words it differently from a typed one, which is
    // introduced by "Question:".
    EXPECT_TRUE(paired->prompts.first().contains(u"User's question: \"Capital of Italy?\"\n"_s));
    await(chat.answerDictatedQuestion(u"And this?"_s, u"Cara Maria"_s));
    EXPECT_TRUE(paired->prompts.last().contains(u"Cara Maria"_s));
    EXPECT_EQ(window.timesWanted, 3);

    const QList<ChatConversation> savedChats = history.records();
    std::stop_source stop;
    // Runs while the model is being asked, so it can check that the question is already saved. It
    // then cancels before returning, which means that the reply arrives for a question that isn't
    // wanted anymore: no window is requested, and the saved chat is removed again.
    paired->answer = [&] {
        EXPECT_THAT(contents(history.records().value(0)), ElementsAre(u"Capital of Spain?"_s));
        stop.request_stop();
        return AIReply{.text = u"Madrid."_s};
    };
    await(chat.answerDictatedQuestion(u"Capital of Spain?"_s, {}, {}, stop.get_token()));
    EXPECT_EQ(window.timesWanted, 3);
    EXPECT_EQ(history.records().size(), savedChats.size()) << "the question was canceled";
}

TEST_F(ChatControllerTest, CancelsUnwantedAnswersAfterSwitchingChats)
{
    std::stop_source unwanted;
    model.on("/api/generate").send(piece("Dear Anna"));
    await(chat.answerDictatedQuestion(u"Tell Anna that I'm late"_s, {}, {}, unwanted.get_token()));
    ASSERT_TRUE(waitUntil([&] { return !window.growing.isEmpty(); }));
    chat.showNewChat();
    // The token belongs to the answer and not to the visible chat, so it still works after the
    // user has moved on.
    unwanted.request_stop();
    EXPECT_TRUE(model.waitUntilDisconnected());
}

TEST_F(ChatControllerTest, AnswersRepeatedRequestsOnce)
{
    const auto asked = [this] {
        return std::ranges::count(model.requests(), "/api/generate", &HttpServer::Request::path);
    };
    std::stop_source unwanted;
    model.on("/api/generate").send(piece("Sure"));
    await(chat.answerDictatedQuestion(u"Remind me at 9, please"_s));
    const QUuid first = chat.conversation().id;
    await(chat.answerDictatedQuestion(u"And the weather?"_s));
    // Differs from the first request only in capitals and punctuation, so it leads back to that
    // chat and its running answer instead of asking the model a third time.
    await(chat.answerDictatedQuestion(u"remind me at 9 please."_s, {}, {}, unwanted.get_token()));
    EXPECT_EQ(chat.conversation().id, first);
    ASSERT_TRUE(waitUntil([&] { return asked() == 2; }));
    await(chat.answerDictatedQuestion(u"Remind me at 10, please"_s));
    EXPECT_TRUE(waitUntil([&] { return asked() == 3; })) << "this is a different request";
    chat.loadConversation(first);
    // This token came with the repetition, while the answer was started by the first call, which
    // had none. A repetition must therefore pass its token on to the answer that it joins.
    unwanted.request_stop();
    EXPECT_FALSE(chat.isBusy()) << "the user said that it wasn't a request";
}

TEST_F(ChatControllerTest, DetectsRequestsForDisabledActions)
{
    // The marker is split over three pieces, "QUO", "RIN_OR" and "DER", so it can't be found by
    // looking at single pieces. The space before it is removed as well.
    HttpServer::Answer& answer = model.on("/api/generate").send(piece("That isn't on yet. QUO"));
    chat.handleFollowUp(u"Nudge me in an hour"_s);
    ASSERT_TRUE(waitUntil([&] { return !window.growing.isEmpty(); }));
    answer.send(piece("RIN_OR")).send(piece("DER", true)).finish();
    waitForAnswer();
    EXPECT_EQ(window.messages.last(), u"That isn't on yet."_s);
    EXPECT_EQ(chat.conversation().messages.last().requestToSetUp, u"Nudge me in an hour"_s);

    // Nothing is left of this reply without the marker, so a fixed sentence takes its place.
    const auto paired = pair(u"QUORIN_ORDER"_s);
    await(chat.answerDictatedQuestion(u"Any news from Tom?"_s));
    EXPECT_EQ(window.messages.last(), u"Quorin isn't set up for that yet."_s);
    EXPECT_EQ(chat.conversation().messages.last().requestToSetUp, u"Any news from Tom?"_s);
}

TEST_F(ChatControllerTest, ContinuesInTheSameChatAfterTheSetup)
{
    pair(u"Hi Anna, I'm late."_s);
    ask(u"Write Anna that I'm late"_s);
    pair(u"QUORIN_ORDER"_s);
    ask(u"Great, send it."_s);
    const QUuid conversation = chat.conversation().id;
    // Another request was waiting for the setup, too, and is answered first.
    HttpServer::Answer& answer = model.on("/api/generate");
    // Switches back from the paired computer to the server, whose reply is still open and keeps
    // the next question unanswered for as long as the test needs.
    useModel(model);
    chat.handleFollowUp(u"Remind me at 9"_s);
    ASSERT_TRUE(waitUntil([&] { return !model.requests().empty(); }));
    const auto paired = pair(u"Done."_s);
    // The call is made while the reminder is unanswered, and the server's reply is finished only
    // afterwards, so the repeated request has to cope with a busy chat.
    Task<> repeated = chat.answerDictatedQuestion(u"Great, send it."_s, {}, {}, {}, true);
    answer.send(piece("OK", true)).finish();
    await(std::move(repeated));
    waitForAnswer();
    EXPECT_EQ(chat.conversation().id, conversation);
    // The repeated request follows directly on the message to Anna. Neither its first attempt nor
    // the reminder in between is part of the text before it.
    EXPECT_TRUE(paired->prompts.last().endsWith(u"Answer: Hi Anna, I'm late.\n\nQuestion: Great, send it."_s));
}

TEST_F(ChatControllerTest, IncludesTheNewSelectionInARepeatedQuestion)
{
    // The second round repeats the same question with another selection, and would fail if the
    // prompt still used the first one. Each round has its own model, so the first prompt is that
    // of the round.
    for (const QString& selection : {u"Party at ten"_s, u"Concert at noon"_s}) {
        const auto paired = pair(u"QUORIN_ORDER"_s);
        await(chat.answerDictatedQuestion(u"Am I free then?"_s, selection, {}, {}, true));
        EXPECT_TRUE(paired->prompts.first().contains(selection));
    }
}

TEST_F(ChatControllerTest, OffersToSetUpAModel)
{
    Settings::shared().file().setValue(u"hasModelFinishedText"_s, false);
    model.answer("/api/tags", R"({"models": []})");
    model.answer("/api/generate", R"({"error": "model not found"})", 404);
    bool areSettingsWanted = false;
    // The service is shared and outlives the test. This object ends the connection when it goes
    // out of scope, which happens before the flag it writes to is gone, as it's declared later.
    QObject waiting;
    QObject::connect(&CurrentAIService::shared(), &CurrentAIService::settingsRequested, &waiting,
                     [&] { areSettingsWanted = true; });
    ask(u"Capital of France?"_s);
    EXPECT_TRUE(window.messages.last().startsWith(u"No language model is set up yet"));
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"Open Settings"_s);
    EXPECT_TRUE(waitUntil([&] { return areSettingsWanted; }));

    Settings::shared().file().setValue(u"hasModelFinishedText"_s, true);
    ask(u"And of Italy?"_s);
    EXPECT_TRUE(window.messages.last().contains(u"isn't installed"))
        << "this user already knows how to install a model";
    EXPECT_FALSE(shownAlert());
}

TEST_F(ChatControllerTest, SearchesKnowledgeWithRecentQuestions)
{
    // Puts the subjects and the provider's name in front of the text, so the prompt itself shows
    // what the search was given.
    const auto addsTheRequest = [](QString text, PromptRequest request, std::stop_token) -> Task<QString> {
        co_return u"[%1 %2]"_s.arg(request.subjects().join(u'|'), info(request.provider).name) + text;
    };
    PromptEnrichers::set({{ContextBlock::knowledge, addsTheRequest}});
    model.answer("/api/generate", piece("Paris", true));
    ask(u"France?"_s);
    ask(u"Italy?"_s);
    // The second question is searched in two ways: together with the one before it, and alone. The
    // result stands after the earlier answer. The body is raw JSON, so its line breaks are still
    // written as \n.
    EXPECT_TRUE(std::ranges::any_of(model.requests(), [](const HttpServer::Request& request) {
        return request.body.contains(
            R"(Answer: Paris\n\n[France?\nItaly?|Italy? ollama]The information above is only background.)");
    })) << "text that changes should come as late as possible";

    const auto paired = pair(u"Madrid."_s);
    await(chat.answerDictatedQuestion(u"Spain?"_s));
    // A new chat has no earlier questions, so there's one subject only, and the name is that of
    // the newly selected provider.
    EXPECT_TRUE(paired->prompts.join(u'\n').contains(u"\n\n[Spain? quorinRemote]The information"_s));
    PromptEnrichers::set({});
}

TEST_F(ChatControllerTest, SaysWhenKnowledgeCouldNotBeSearched)
{
    bool isReachable = false;
    // Refers to the flag outside, so the loop can make the search work again without installing
    // another function.
    const auto search = [&](QString text, const PromptRequest&, std::stop_token) -> Task<QString> {
        if (!isReachable)
            throw Error(u"no Ollama"_s);
        co_return text;
    };
    PromptEnrichers::set({{ContextBlock::knowledge, search}});
    pair(u"Madrid."_s);
    // The failure comes first, so the second round also proves that the mark isn't carried over
    // once the search works. Both a dictated and a typed question are checked in each round.
    for (const bool lacksKnowledge : {true, false}) {
        isReachable = !lacksKnowledge;
        await(chat.answerDictatedQuestion(u"Spain?"_s));
        EXPECT_EQ(chat.conversation().messages.last().lacksKnowledge, lacksKnowledge);
        ask(u"And its capital?"_s);
        EXPECT_EQ(chat.conversation().messages.last().lacksKnowledge, lacksKnowledge);
    }
    PromptEnrichers::set({});
}

TEST_F(ChatControllerTest, AnswersWithoutKnowledgeThatDoesNotFit)
{
    PromptEnrichers::set(
        {{ContextBlock::knowledge, [](QString text, const PromptRequest&, std::stop_token) -> Task<QString> {
              co_return u"[A map]"_s + text;
          }}});
    // There are no earlier messages to drop here, so leaving out the knowledge is what makes the
    // next prompt shorter.
    refuseAsTooLong();
    model.answer("/api/generate", piece("Paris", true));
    ask(u"France?"_s);
    EXPECT_EQ(window.messages.last(), u"Paris"_s);
    EXPECT_TRUE(chat.conversation().messages.last().lacksKnowledge);

    const auto paired = pair({});
    // The function is stored in the model that it refers to. It captures a plain pointer, since a
    // shared one would make the model own itself and never be deleted.
    paired->answer = [paired = paired.get()]() -> AIReply {
        if (paired->prompts.last().contains(u"[A map]"_s))
            throw AIServiceError(AIServiceError::Kind::promptTooLarge, u"too long"_s);
        return {.text = u"Madrid"_s};
    };
    await(chat.answerDictatedQuestion(u"Spain?"_s));
    EXPECT_EQ(window.messages.last(), u"Madrid"_s);
    EXPECT_TRUE(chat.conversation().messages.last().lacksKnowledge);
    PromptEnrichers::set({});
}

TEST_F(ChatControllerTest, NeverSavesQuestionsAboutBriefings)
{
    pair(u"At noon."_s);
    await(chat.showUnsolicited(u"Next meeting"_s, u"Budget"_s, {}));
    ask(u"When?"_s);
    // Asking about the briefing leaves it unsaved, and a notice tells the user that the chat is
    // gone after quitting.
    EXPECT_THAT(window.messages, ElementsAre(u"When?"_s, u"At noon."_s, qtTrId("chat.goneAtQuit")));
    EXPECT_THAT(history.records(), IsEmpty());
}

TEST_F(ChatControllerTest, ListsBriefingsUntilItQuits)
{
    pair(u"Blue."_s);
    await(chat.showUnsolicited(u"Next meeting"_s, u"Budget"_s, {}));
    const QUuid briefing = chat.conversation().id;
    await(chat.answerDictatedQuestion(u"The sky?"_s));
    // The list has the briefing next to the dictated question, although briefings aren't written
    // to the history.
    EXPECT_EQ(chat.savedChats().list().size(), 2);
    chat.loadConversation(briefing);
    EXPECT_EQ(chat.conversation().messages.last().content, u"Budget"_s);
}

TEST_F(ChatControllerTest, DoesNotSaveQuestionsBlockedForSecrets)
{
    const auto paired = pair({});
    paired->answer = []() -> AIReply { throw SecretScanningError(); };
    ask(u"Is hunter2 a good password?"_s);
    EXPECT_THAT(window.messages, ElementsAre(u"Is hunter2 a good password?"_s));
    // The window keeps showing the question, but the conversation forgets it, so it can't get into
    // a later prompt or the history.
    EXPECT_THAT(chat.conversation().messages, IsEmpty());
    EXPECT_THAT(history.records(), IsEmpty());
}

TEST_F(ChatControllerTest, DelaysBriefingsDuringAConversation)
{
    const auto briefed = [&] { return chat.conversation().messages.first().isUnsolicited; };
    // Tells whether a briefing holds back. The call runs up to its first wait, so if the old chat
    // is still visible right after it, the briefing is waiting. Here the token ends the wait and
    // shows the briefing, whereas for a dictated question it cancels.
    const auto waits = [&] {
        std::stop_source wanted;
        Task<> shown = chat.showUnsolicited(u"Meeting"_s, u"Agenda"_s, {}, wanted.get_token());
        const bool waited = !briefed();
        wanted.request_stop();
        await(std::move(shown));
        EXPECT_TRUE(briefed());
        return waited;
    };
    pair(u"None."_s);
    await(chat.answerDictatedQuestion(u"Which mails came?"_s));
    EXPECT_FALSE(waits());

    // This answer asks the user something, so the briefing must wait for the reply. "None." above
    // was the end of the matter.
    pair(u"What is her address?"_s);
    await(chat.answerDictatedQuestion(u"Write to Anna"_s));
    const QUuid dictated = chat.conversation().id;
    EXPECT_TRUE(waits());
    chat.loadConversation(dictated);
    EXPECT_FALSE(chat.conversation().isConversationalOnly) << "the conversation's actions are still allowed";

    pair(u"Blue."_s);
    chat.showNewChat();
    ask(u"The sky?"_s);
    const QUuid typed = chat.conversation().id;
    // Tracking has to start before the key press. "Blue." asks nothing back, so typing is what
    // delays the briefing this time.
    Attention::startTracking();
    QKeyEvent key(QEvent::KeyPress, Qt::Key_A, Qt::NoModifier);
    QCoreApplication::sendEvent(&chat, &key);
    EXPECT_TRUE(waits());
    chat.loadConversation(typed);
    EXPECT_TRUE(chat.conversation().isConversationalOnly);
}

TEST_F(ChatControllerTest, ShowsTheJudgesObjectionsWithoutChangingAnswers)
{
    Settings& settings = Settings::shared();
    settings.judgeProvider.set(int(AIProvider::ollama));
    settings.judgeEnabled.set(true);
    // The judge uses the server while the answers come from the paired computer, so the requests
    // of the two don't mix. The verdict is itself JSON inside the reply's text.
    model.answer("/api/generate", piece(R"({"verdict": "rejected", "reasoning": "It is blue."})", true));
    pair(u"Green."_s);
    ask(u"The sky?"_s);
    // Enabling the judge isn't enough. Chats have a switch of their own, which is turned on next.
    EXPECT_TRUE(staysSo([] { return !shownAlert(); }, 20ms));

    settings.judgePathChat.set(true);
    ask(u"Really?"_s);
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(shownAlert()->testAttribute(Qt::WA_ShowWithoutActivating)) << "the next question is being written";
    EXPECT_TRUE(prompt(model.requests().size() - 1).contains(u"Question: The sky?\n\nAnswer: Green."));
    EXPECT_FALSE(shownButton(u"Reject"_s) || shownButton(u"Try Again"_s)); // these buttons wouldn't do anything
    press(u"OK"_s);
    // The rejected answers are still there, both on the screen and in the history.
    EXPECT_EQ(contents(history.records().value(0)), window.messages);

    await(chat.answerDictatedQuestion(u"The grass?"_s)); // the first answer, all at once and streamed
    EXPECT_TRUE(waitUntil(shownAlert));
    press(u"OK"_s);
    // From here on, the server writes the answer and the verdict. The answer is therefore
    // streamed, while the paired computer gave it all at once, and both ways have to reach the
    // judge.
    useModel(model);
    await(chat.answerDictatedQuestion(u"The grass?"_s));
    EXPECT_TRUE(waitUntil(shownAlert));
    press(u"OK"_s);
    // Settings outlive the fixture, so the judge would otherwise go on checking answers in later
    // tests.
    settings.judgeEnabled.set(false);
}
