#include "base/AppPaths.h"
#include "base/Files.h"
#include "config/Settings.h"
#include "platform/KnownApplications.h"
#include "screen/ScreenCaptureService.h"
#include "screen/ScreenContextInjector.h"
#include "screen/ScreenContextPrivacy.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedCamera.h"
#include "support/ScriptedTextRecognizer.h"
#include "support/ScriptedWorkspace.h"

#include <gtest/gtest.h>
#include <QCoreApplication>

using namespace Qt::StringLiterals;

class ScreenContextTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        writeFile(AppPaths::supportDirectory() + u"/enterprise-config.plist"_s,
                  "<plist><dict><key>screenContextBlockedApps</key><string>Payroll</string></dict></plist>");
        camera = install<WindowCamera, ScriptedCamera>();
        recognizer = install<TextRecognizer, ScriptedTextRecognizer>();
        workspace = install<Workspace, ScriptedWorkspace>();
    }

    void SetUp() override
    {
        settings.screenContextEnabled.set(true);
        settings.screenContextPrivacyMode.set(true);
        settings.screenContextBlockedApps.set({});
        camera->isMinimized = false;
        recognizer->lines = {u"Dear Ann,"_s, u"see you"_s};
        ASSERT_TRUE(await(service.captureCurrentScreen(mail)));
        camera->pictureCount = 0;
    }

    static QString prompt(const FormattingContext& context = {}, AIProvider provider = AIProvider::ollama)
    {
        return ScreenContextInjector::prependContext(u"request"_s, {{}, context, provider, {}});
    }

    static inline ScriptedCamera* camera;
    static inline ScriptedTextRecognizer* recognizer;
    static inline ScriptedWorkspace* workspace;
    Settings& settings = Settings::shared();
    ScreenCaptureService& service = ScreenCaptureService::shared();
    const Application mail = applicationOfClass(u"thunderbird"_s);
    const Application terminal = applicationOfClass(u"XTerm"_s);
};

TEST_F(ScreenContextTest, AddsAndTruncatesTheWindowsText)
{
    EXPECT_EQ(prompt(), u"<screen_context>\nThe user is currently viewing content in Thunderbird. Here is the visible "
                        "text on their screen:\nDear Ann,\nsee you\n</screen_context>\n\nrequest"_s);

    QObject scope;
    qsizetype usedTextSize = 0;
    QObject::connect(&service, &ScreenCaptureService::contextUsed, &scope,
                     [&](const ScreenContext& context) { usedTextSize = context.text.size(); });
    recognizer->lines = QStringList{QString(5000, u'x')};
    await(service.captureCurrentScreen(mail));
    EXPECT_TRUE(prompt().contains(u":\n"_s + QString(4000, u'x') + u"\n[...truncated]\n</"_s));
    EXPECT_EQ(usedTextSize, 5000);
}

TEST_F(ScreenContextTest, PrivacyModeExcludesCloudModels)
{
    EXPECT_EQ(prompt({}, AIProvider::openAI), u"request"_s);
    settings.screenContextPrivacyMode.set(false);
    EXPECT_NE(prompt({}, AIProvider::openAI), u"request"_s);
}

TEST_F(ScreenContextTest, WithholdsMisreadSecretsButNotCode)
{
    const std::pair<QString, bool> cases[] = {
        {u"sk-ant-api03-GdCkI fumtfi83hvKNWH6VkUUF7NFMEHF8iMQuf3B7b"_s, false},
        {u"AlzaUTHolJr9Ki91j41KsmJBaAHLOY 2yxtd6Biw"_s, false},
        {u"ghp_7zj5394GFSCAknRqx06DeorEw7D5eEIChéud"_s, false},
        {u"Dienst Benutzer Passwort\nMail anna "_s + u"Winter2024"_s, false},
        {u"anna@web.example\n"_s + u"Tr0ub4dor\nForgot your password?"_s, false},
        {u"API token\n7df fe52c37203a44a2cb9660a7 F004 fb5ebedf5f | Copy"_s, false},
        {u"Konto anlegen bis 2024"_s, true},
        {u"getElementsByTagNameNS(QT_NO_CAST_FROM_ASCII, convertUtf8ToBase64String)"_s, true},
        {u"commit 9be99c0f7a788d04280affa13949383021c2bcc1 Donaudampfschifffahrt"_s, true},
    };
    settings.screenContextPrivacyMode.set(false);
    for (const auto& [line, isSent] : cases) {
        recognizer->lines = QStringList{line};
        await(service.captureCurrentScreen(mail));
        EXPECT_EQ(prompt({}, AIProvider::openAI).contains(line), isSent) << line.toStdString();
        EXPECT_TRUE(prompt().contains(line));
    }
}

TEST_F(ScreenContextTest, IgnoresStaleAndBlockedText)
{
    const ScreenContext context = *service.latestContext();
    EXPECT_TRUE(context.isFresh(context.timestamp.addSecs(30)));
    EXPECT_FALSE(context.isFresh(context.timestamp.addSecs(31)));
    settings.screenContextEnabled.set(false);
    EXPECT_EQ(prompt(), u"request"_s);
    EXPECT_FALSE(await(service.captureCurrentScreen(mail)));
    EXPECT_EQ(camera->pictureCount, 0);
    settings.screenContextEnabled.set(true);
    ScreenContextPrivacy::blockApp(u"thunderbird"_s);
    EXPECT_EQ(prompt(), u"request"_s);
}

TEST_F(ScreenContextTest, NeverCapturesPasswordsOrBlockedApps)
{
    settings.screenContextBlockedApps.set(u"gimp, Firefox"_s);
    ScreenContextPrivacy::blockApp(u"firefox"_s);
    ScreenContextPrivacy::blockApp(u"org.kde.kate"_s);
    EXPECT_EQ(settings.screenContextBlockedApps(), u"gimp, Firefox,org.kde.kate"_s);
    for (const char* name : {"firefox-esr", "Gimp", "kate", "Payroll", "KeePassXC", "kwalletmanager5", "Enpass",
                             "Gcr-prompter", "Pinentry-gtk-2", "Polkit-gnome-authentication-agent-1"})
        EXPECT_FALSE(await(service.captureCurrentScreen(applicationOfClass(QLatin1String(name))))) << name;
    workspace->title = u"Password Manager - Chromium"_s;
    EXPECT_FALSE(await(service.captureCurrentScreen(applicationOfClass(u"chromium"_s))));
    workspace->title.clear();
    Application ownTerminal = terminal;
    ownTerminal.processId = QCoreApplication::applicationPid();
    EXPECT_FALSE(await(service.captureCurrentScreen(ownTerminal)));
    EXPECT_EQ(camera->pictureCount, 0);
    EXPECT_EQ(prompt(), u"request"_s) << "the email isn't in the active window anymore";
}

TEST_F(ScreenContextTest, DropsTheTextOfThePreviousWindow)
{
    service.startCapture(mail);
    recognizer->lines = QStringList{u"ls -l"_s};
    service.startCapture(terminal);
    EXPECT_EQ(prompt(), u"request"_s);
    EXPECT_EQ(await(service.awaitContext()).value().text, u"ls -l"_s);

    Task<std::optional<ScreenContext>> overtaken = service.captureCurrentScreen(mail);
    service.startCapture(applicationOfClass(u"KeePassXC"_s));
    EXPECT_FALSE(await(std::move(overtaken)));
    EXPECT_FALSE(service.latestContext());
}

TEST_F(ScreenContextTest, ReturnsNothingForUnreadableWindows)
{
    recognizer->lines = QStringList{u" ab "_s};
    EXPECT_FALSE(await(service.captureCurrentScreen(terminal)));
    recognizer->lines.reset();
    EXPECT_FALSE(await(service.captureCurrentScreen(terminal)));
    camera->isMinimized = true;
    EXPECT_FALSE(await(service.captureCurrentScreen(terminal)));
    EXPECT_FALSE(await(service.awaitContext()));
}

TEST_F(ScreenContextTest, StopsTextRecognitionBeforeShuttingDown)
{
    Task<std::optional<ScreenContext>> capture = service.captureCurrentScreen(terminal);
    bool hasEnded = false;
    QObject scope;
    QObject::connect(&service, &ScreenCaptureService::captureEnded, &scope, [&] { hasEnded = true; });
    await(service.shutDown());
    EXPECT_TRUE(hasEnded);
    EXPECT_FALSE(await(std::move(capture)));
}
