/*
 * Checks the two sources of a chat's title: summary() derives one from the first question, and
 * ChatTitle::generate asks a model, played here by a local HTTP server, and stores the result as
 * aiSummary. Generation gets only an id and the history, so each conversation is saved first and
 * its title is read back from the history.
 */
#include "chat/ChatTitle.h"

#include "base/Json.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"
#include "support/UseModel.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
ChatConversation asked(const QStringList& questions)
{
    ChatConversation conversation;
    for (const QString& question : questions) {
        conversation.messages.append({.role = Role::user, .content = question});
        conversation.messages.append({.role = Role::assistant, .content = u"Yes."_s});
    }
    return conversation;
}

// Has 61 characters, one more than a title may hold. Without its last character it fits and is
// kept whole; in full it is cut back to the end of "sunny", at 57.
const QString sentence = u"Where is the quickest way from here to the sea on a sunny day"_s;
} // namespace

TEST(ChatTitleTest, UsesTheFirstQuestionAsTitle)
{
    // A flag is one visible character but four QChars. Of 61 flags 60 remain, so the limit counts
    // visible characters and splits none of them.
    const struct
    {
        QString question;
        QString title;
    } cases[] = {
        {u" What is it?\n[Attached: a.txt]"_s, u"What is it?"_s},
        {u"\n[Attached: a.txt]"_s, u"New Chat"_s},
        {sentence.chopped(1), sentence.chopped(1)},
        {sentence, u"Where is the quickest way from here to the sea on a sunny"_s},
        {u"🇫🇷"_s.repeated(61), u"🇫🇷"_s.repeated(60)},
    };
    for (const auto& [question, title] : cases)
        EXPECT_EQ(asked({question}).summary(), title);
    EXPECT_EQ(ChatConversation().summary(), u"New Chat"_s);
}

TEST(ChatTitleTest, GeneratesTitlesForLongerChats)
{
    install<SecretStore, ScriptedSecretStore>();
    HttpServer model;
    QString reply;
    // The handler captures reply by reference, so each case below only has to assign its answer
    // before generating.
    model.answer("/api/generate", [&](const HttpServer::Request&) {
        return Json::compact(QJsonObject{{u"response"_s, reply}, {u"done"_s, true}});
    });
    useModel(model);
    const QTemporaryDir folder;
    ChatHistoryStore history(folder.path(), KeychainManager::shared());

    // No title means that aiSummary stays unset. A single question of 60 characters is already a
    // full title, so the first reply goes unused, while a cut question or a second one calls for
    // the model. Two sentences are rejected, yet the period in "Dr." is accepted, and only paired
    // asterisks are removed, not those in "5 * 3" or "C*".
    const struct
    {
        QStringList questions;
        QString reply;
        std::optional<QString> title;
    } cases[] = {
        {{sentence.chopped(1)}, u"Way to the Sea"_s, {}},
        {{sentence}, u"<think>Short!</think>\n\"Way to the Sea...\"\n"_s, u"Way to the Sea"_s},
        {{u"Sea?"_s, u"Lake?"_s}, u"'Waters:'"_s, u"Waters"_s},
        {{u"Sea?"_s, u"Lake?"_s}, sentence + u'…', u"Where is the quickest way from here to the sea on a sunny"_s},
        {{u"Sea?"_s, u"Lake?"_s}, u"The sea is deep. The lake isn't."_s, {}},
        {{u"Sea?"_s, u"Lake?"_s}, u"Dr. Seton's Waters"_s, u"Dr. Seton's Waters"_s},
        {{u"Sea?"_s, u"Lake?"_s}, u"**Title:** \"The *Deep* Sea\""_s, u"The Deep Sea"_s},
        {{u"Sea?"_s, u"Lake?"_s}, u"# 5 * 3 Subtitle: C* and snake_case"_s, u"5 * 3 Subtitle: C* and snake_case"_s},
        {{u"Sea?"_s, u"Lake?"_s}, u"\""_s, {}},
        {{u"Sea?"_s, u"Lake?"_s}, u"..."_s, {}},
    };
    for (const auto& [questions, answer, title] : cases) {
        const ChatConversation conversation = asked(questions);
        history.save(conversation);
        reply = answer;
        await(ChatTitle::generate(conversation.id, &history));
        EXPECT_EQ(history.find(conversation.id)->aiSummary, title) << answer.toStdString();
        // Storing a title must not make the chat look recently changed.
        EXPECT_EQ(history.find(conversation.id)->updatedAt, conversation.updatedAt);
    }
    const QString prompt = Json::parseObject(model.requests().back().body)[u"prompt"].toString();
    EXPECT_TRUE(prompt.endsWith(u"\n\nQuestions:\n1. Sea?\n2. Lake?"_s));

    // A cloud model doesn't even get the beginning of a secret.
    Settings::shared().ollamaModel.set(u"scripted-cloud"_s);
    Q_EMIT Settings::shared().aiProviderChanged();
    turnEventLoop();
    // The token starts at position 186 and ends at 212, so shortening the question between them
    // before looking for secrets would leave a piece that is harder to recognize.
    const ChatConversation secret = asked({u"x"_s.repeated(185) + u" glpat-"_s + u"7Qk1PsT8aUd8SpY9hVv2"_s});
    history.save(secret);
    await(ChatTitle::generate(secret.id, &history));
    for (const HttpServer::Request& request : model.requests())
        EXPECT_FALSE(request.body.contains("glpat-"));
}
