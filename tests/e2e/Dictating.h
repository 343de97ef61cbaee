#pragma once

#include "base/Files.h"
#include "base/Json.h"
#include "base/process/Process.h"
#include "config/AIProvider.h"
#include "e2e/User.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/SoundServer.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

/// Keys held as on a keyboard, a recorded voice through a microphone, and a model that makes a sentence of the words.
class Dictating : public testing::Test
{
protected:
    void SetUp() override
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        model.answer("/api/generate", [this](const HttpServer::Request& request) -> QByteArray {
            const bool isCommand = request.body.contains("terminal");
            const QByteArray text = isCommand ? "forward --meters 10\\n" : sentence;
            return R"({"response": ")" + text + R"(", "done": true})";
        });
        quorin.useOllama(model.url(), {{u"useEnglishSpeechRecognition"_s, true}});
        quorin.listenWithPocketSphinx();
        quorin.start();
        // It asks for the model once it is up.
        ASSERT_TRUE(model.waitForRequests(1));
    }

    /// Waits until the application that matches has the keyboard.
    static Application frontmost(auto matches)
    {
        std::optional<Application> application;
        EXPECT_TRUE(waitUntil([&] {
            application = Workspace::shared().frontmostApplication();
            return application && matches(*application);
        }));
        return application.value_or(Application());
    }

    static QString overlay()
    {
        return output(u"xdotool"_s, {u"search"_s, u"--onlyvisible"_s, u"--classname"_s, u"^quorin$"_s});
    }

    /// Without blocking: Quorin may be asking this process for its clipboard.
    static bool isRecording()
    {
        return await(runProcess({u"pactl"_s, {u"list"_s, u"source-outputs"_s}})).output.contains("Quorin");
    }

    Task<> playVoice() { return sound.play(u"/usr/share/pocketsphinx/test/data/goforward.raw"_s); }

    void speak()
    {
        fingers.press({"Control_R", "Shift_L"});
        // People begin to speak when they see that they are heard.
        ASSERT_TRUE(waitUntil(isRecording));
        await(playVoice());
    }

    qsizetype questionsToTheModel() const
    {
        return std::ranges::count(model.requests(), "/api/generate", &HttpServer::Request::path);
    }

    QByteArray sentence = "Go forward ten meters."; ///< as it stands in JSON
    SoundServer sound;                              // the program finds it through the environment, so it comes first
    HttpServer model;
    Program quorin;
    User user{quorin};
    Fingers fingers;
};
