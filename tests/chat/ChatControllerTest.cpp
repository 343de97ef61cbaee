#include "chat/ChatController.h"

#include "ai/CurrentAIService.h"
#include "base/Json.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
/// What the user sees, as the signals tell a window.
struct Window
{
    explicit Window(ChatController& chat)
    {
        QObject::connect(&chat, &ChatController::conversationChanged, [&] {
            messages.clear();
            for (const ChatMessage& message : chat.conversation().messages)
                messages.append(message.content);
            growing = chat.pendingAnswer();
        });
        QObject::connect(&chat, &ChatController::messageAdded,
                         [this](const ChatMessage& message) { messages.append(message.content); });
        QObject::connect(&chat, &ChatController::answerGrew, [this](const QString& piece) { growing += piece; });
        QObject::connect(&chat, &ChatController::busyChanged, [&] { growing = chat.pendingAnswer(); });
        QObject::connect(&chat, &ChatController::windowWanted, [this] { ++timesWanted; });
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

    void SetUp() override
    {
        Settings::shared().ollamaBaseURL.set(model.url());
        Settings::shared().aiProvider.set(int(AIProvider::ollama));
        CurrentAIService::shared();
        await(sleepFor(1ms));
    }

    static QByteArray piece(const char* text, bool isLast = false)
    {
        return Json::compact(QJsonObject{{u"response"_s, QString::fromUtf8(text)}, {u"done"_s, isLast}}) + '\n';
    }
    QString prompt(size_t request) const
    {
        return Json::parseObject(model.requests().at(request).body)[u"prompt"].toString();
    }

    /// Until no answer to the conversation on the screen is on its way.
    void waitForAnswer()
    {
        while (chat.isBusy())
            await(sleepFor(1ms));
    }
    void ask(const QString& question, const QList<ChatAttachment>& attachments = {})
    {
        chat.handleFollowUp(question, attachments);
        waitForAnswer();
    }

    HttpServer model;
    QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    ChatHistoryStore history{folder.path(), keychain};
    ChatController chat{history};
    Window window{chat};
};
} // namespace

TEST_F(ChatControllerTest, AnswersGrowOnTheScreenAndAreKept)
{
    HttpServer::Answer& answer = model.on("/api/generate").send(piece("<think>A city.</think>Par"));
    chat.handleFollowUp(u"Capital of France?"_s);
    while (window.growing.isEmpty())
        await(sleepFor(1ms));
    EXPECT_EQ(window.growing, u"<think>A city.</think>Par"_s);
    EXPECT_THAT(history.records(), IsEmpty());
    answer.send(piece("is", true)).finish();
    waitForAnswer();
    EXPECT_THAT(window.messages, ElementsAre(u"Capital of France?"_s, u"Paris"_s));
    ASSERT_EQ(history.records().size(), 1);
    EXPECT_EQ(contents(history.records().first()), window.messages);
    EXPECT_EQ(history.records().first().messages[1].modelName, u"llama3.2"_s);
}
