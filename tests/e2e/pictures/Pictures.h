#pragma once

#include "base/Json.h"
#include "config/KeychainManager.h"
#include "e2e/pictures/Picture.h"
#include "e2e/Tray.h"
#include "e2e/User.h"
#include "platform/linux/secrets/SecretFile.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/MailFolder.h"
#include "support/ScriptedSecretStore.h"
#include "support/SoundServer.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

/// Maria's computer on an ordinary day. `scripts/pictures` runs these cases. In normal test runs, they're skipped.
class Pictures : public testing::Test
{
protected:
    void SetUp() override
    {
        if (!qEnvironmentVariableIsSet("PICTURES"))
            GTEST_SKIP();
        ASSERT_TRUE(tray.open());
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        model.answer("/api/generate", [this](const HttpServer::Request& request) {
            const auto reply = std::ranges::find_if(
                replies, [&request](const auto& reply) { return request.body.contains(reply.first); });
            const QString text = reply == replies.end() ? QString() : reply->second;
            return Json::compact(QJsonObject{{u"response"_s, text}, {u"done"_s, true}});
        });
    }

    void start(const QJsonObject& settings = {})
    {
        quorin.useOllama(model.url(), settings);
        quorin.start();
        // It asks for the model once it's running.
        ASSERT_TRUE(model.waitForRequests(1));
    }

    /// Call this before the program starts. Saves what Maria has done on other days.
    template <typename Store> void store(const auto& records)
    {
        QDir().mkpath(data);
        ScriptedSecretStore keys;
        KeychainManager keychain(keys);
        Store store(data, keychain);
        ASSERT_TRUE(waitUntil([&store] { return store.isLoaded(); }));
        for (const auto& record : records)
            store.save(record);
        keep(keys);
    }
    void keep(const ScriptedSecretStore& keys) const
    {
        for (const auto& [account, key] : keys.secrets.asKeyValueRange())
            ASSERT_TRUE(SecretFile(data + u"/secrets.json"_s).write(account, key));
    }

    static void type(const QString& text) { output(u"xdotool"_s, {u"type"_s, text}); }
    static void press(const QString& keys) { output(u"xdotool"_s, u"key "_s.append(keys).split(u' ')); }
    static bool becomesActive(const QString& title)
    {
        return waitUntil(
            [&] { return output(u"xdotool"_s, {u"getactivewindow"_s, u"getwindowname"_s}).startsWith(title); });
    }

    void typeCommand(const QString& text)
    {
        fingers.press({"Control_R", "Control_L"});
        fingers.release();
        ASSERT_TRUE(becomesActive(u"Type a Command"_s));
        type(text + u'\r');
    }

    QList<std::pair<QByteArray, QString>> replies; ///< the model's replies, each for prompts with these words
    Tray tray;
    MailFolder mail; // the program finds these two through the environment, so they come first
    SoundServer sound;
    HttpServer model;
    Program quorin;
    User user{quorin};
    Fingers fingers;
    const QString data = quorin.home() + u"/.local/share/Quorin"_s;
};
