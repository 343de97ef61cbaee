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
#include "support/Recordings.h"
#include "support/SoundServer.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

/// Uses real keystrokes, a recorded voice that goes through a microphone, and a model that turns the words into a
/// sentence.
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
        quorin.start();
        // It asks for the model once it's running.
        ASSERT_TRUE(model.waitForRequests(1));
    }

    /// Waits until an application that matches has the keyboard.
    static Application frontmost(auto matches)
    {
        std::optional<Application> application;
        EXPECT_TRUE(waitUntil([&] {
            application = Workspace::shared().frontmostApplication();
            return application && matches(*application);
        })) << "The active window belongs to "
            << application.value_or(Application()).nativeIdentifier.toStdString();
        return application.value_or(Application());
    }

    static QString overlay()
    {
        return output(u"xdotool"_s, {u"search"_s, u"--onlyvisible"_s, u"--classname"_s, u"^quorin$"_s});
    }

    /// Doesn't block, because Quorin may be asking this process for the contents of its clipboard.
    static bool isRecording()
    {
        return await(runProcess({u"pactl"_s, {u"list"_s, u"source-outputs"_s}})).output.contains("Quorin");
    }

    Task<> playVoice() { return sound.play(Recordings::goForward); }

    void speak()
    {
        fingers.press({"Control_R", "Shift_L"});
        // Like a person who starts speaking when they see that Quorin is listening.
        ASSERT_TRUE(waitUntil(isRecording));
        await(playVoice());
    }

    /// The latest request for a text. The program may have asked for the list of models since then.
    QByteArray prompt() const
    {
        const auto& requests = model.requests();
        const auto latest = std::find_if(requests.rbegin(), requests.rend(), [](const HttpServer::Request& request) {
            return request.path == "/api/generate";
        });
        return latest == requests.rend() ? QByteArray() : latest->body;
    }

    qsizetype modelRequests() const
    {
        return std::ranges::count(model.requests(), "/api/generate", &HttpServer::Request::path);
    }

    QByteArray sentence = "Go forward ten meters."; ///< as it's written in JSON
    SoundServer sound;                              // the program finds it through the environment, so it comes first
    HttpServer model;
    Program quorin;
    User user{quorin};
    Fingers fingers;
};
