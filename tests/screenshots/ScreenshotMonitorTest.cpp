#include "screenshots/ScreenshotMonitor.h"
#include "base/Files.h"
#include "base/Json.h"
#include "support/Installed.h"
#include "support/ScriptedNotifier.h"
#include "support/ScriptedRecognition.h"
#include "support/ScriptedWorkspace.h"
#include "support/UseModel.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The test decides where these windows are. The others may be anywhere.
struct Screen : ScriptedWorkspace
{
    QHash<quint32, QRect> places;
    QRect geometry(const Application& application) override { return places.value(application.window); }
};
} // namespace

/// The model answers with the first word in the picture.
class ScreenshotMonitorTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<TextRecognizer, ScriptedScreenshotReader>();
        notifier = install<Notifier, ScriptedNotifier>();
        workspace = install<Workspace, Screen>();
        ScreenshotMonitor::shared().followSettings();
    }

    void SetUp() override
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        model.answer("/api/generate", [this](const HttpServer::Request& request) {
            const QString prompt = Json::parseObject(request.body)[u"prompt"].toString();
            whileAsked();
            const QString word = prompt.section(u"content:\n"_s, 1).section(u' ', 0, 0);
            return Json::compact(
                QJsonObject{{u"response"_s, u"<think>Okay, the user</think>"_s + word}, {u"done"_s, true}});
        });
        useModel(model);
        QDir().mkpath(pictures.path());
    }

    void TearDown() override
    {
        Settings::shared().screenshotRenamerEnabled.set(false);
        await(ScreenshotMonitor::shared().shutDown());
        QDir(pictures).removeRecursively();
        notifier->shown.clear();
    }

    static void switchOn() { Settings::shared().screenshotRenamerEnabled.set(true); }
    void shoot(const QString& path, const QString& word) const
    {
        QDir().mkpath(QFileInfo(pictures.filePath(path)).path());
        saveScreenshot(pictures.filePath(path), word + u" and enough other words to count"_s);
    }
    static bool isTold(qsizetype count)
    {
        return waitUntil([&] { return notifier->shown.size() == count; });
    }
    std::string files(const QString& folder = u"Screenshots"_s) const
    {
        return QDir(pictures.filePath(folder)).entryList(QDir::Files).join(u' ').toStdString();
    }

    static inline ScriptedNotifier* notifier;
    static inline Screen* workspace;
    const QDate today = QDate::currentDate();
    const QDir pictures{QDir::home().filePath(u"Pictures"_s)};
    HttpServer model;
    std::function<void()> whileAsked = [] {};
};

TEST_F(ScreenshotMonitorTest, RenamesEachNewScreenshotOnce)
{
    switchOn();
    shoot(u"chart.png"_s, u"wrong"_s);
    shoot(u"Screenshots/photo.jpg"_s, u"wrong"_s);
    shoot(u"Screenshots/same.png"_s, u"same"_s);
    shoot(today.toString(u"'Screenshot_'yyyyMMdd'_094107.png'"), u"invoice"_s);
    shoot(u"Screenshots/any.PNG"_s, u"map"_s);
    ASSERT_TRUE(isTold(2));
    // Another file with the same name, and on ext4, even with the same inode number.
    QFile::remove(pictures.filePath(u"Screenshots/map.PNG"_s));
    shoot(u"Screenshots/any.PNG"_s, u"plan"_s);
    ASSERT_TRUE(isTold(3));

    EXPECT_EQ(files(u"."_s), "chart.png invoice.png");
    EXPECT_EQ(files(), "photo.jpg plan.PNG same.png");
    EXPECT_EQ(notifier->shown.last().title, u"Screenshot Renamed"_s);
    EXPECT_EQ(notifier->shown.last().body, u"plan.PNG"_s);
    EXPECT_EQ(std::ranges::count(model.requests(), "/api/generate", &HttpServer::Request::path), 4);
}

TEST_F(ScreenshotMonitorTest, KeepsTheNamesOfEditedScreenshots)
{
    switchOn();
    shoot(u"Screenshots/any.png"_s, u"map"_s);
    ASSERT_TRUE(isTold(1));
    shoot(u"Screenshots/.saving"_s, u"wrong"_s); // editors replace the file
    std::filesystem::rename(pictures.filePath(u"Screenshots/.saving"_s).toStdString(),
                            pictures.filePath(u"Screenshots/map.png"_s).toStdString());
    shoot(u"Screenshots/any.png"_s, u"plan"_s);
    ASSERT_TRUE(isTold(2));
    EXPECT_EQ(files(), "map.png plan.png");
    EXPECT_EQ(std::ranges::count(model.requests(), "/api/generate", &HttpServer::Request::path), 2);
}

TEST_F(ScreenshotMonitorTest, ContinuesWatchingARecreatedFolder)
{
    QDir(pictures).removeRecursively();
    switchOn();
    shoot(u"Screenshots/first.png"_s, u"gone"_s);
    ASSERT_TRUE(isTold(1));
    moveToTrash(pictures.filePath(u"Screenshots"_s));
    for (int number = 0; number < 20; ++number)
        shoot(u"Screenshots/%1.png"_s.arg(number), u"page"_s);
    ASSERT_TRUE(isTold(21));
    EXPECT_EQ(QDir(pictures.filePath(u"Screenshots"_s)).entryList({u"page*.png"_s}).size(), 20);
}

TEST_F(ScreenshotMonitorTest, FallsBackToTheApplicationName)
{
    workspace->frontmost = Application{.name = u"Spectacle"_s, .nativeIdentifier = u"spectacle"_s};
    workspace->shown = {*workspace->frontmost, {.name = u"Google Chrome"_s}};
    switchOn();
    writeFile(pictures.filePath(u"Screenshots/damaged.png"_s), "\x89PNG");
    shoot(u"Screenshots/symbols.png"_s, u"???"_s);
    ASSERT_TRUE(isTold(2));
    HttpServer refusing;
    useModel(refusing);
    shoot(u"Screenshots/refused.png"_s, u"wrong"_s);
    ASSERT_TRUE(isTold(3));
    for (const auto& notification : notifier->shown)
        EXPECT_TRUE(notification.body.contains(
            QRegularExpression(uR"(^google-chrome-screenshot-\d{4}-\d\d-\d\d-\d{4}(-\d)?\.png$)"_s)))
            << notification.body.toStdString();
}

TEST_F(ScreenshotMonitorTest, SkipsScreenshotsThatShowPasswordManagers)
{
    const Application editor{.name = u"Editor"_s, .window = 1};
    const Application passwords{.name = u"Passwords and Keys"_s,
                                .bundleIdentifier = u"org.gnome.seahorse"_s,
                                .kind = ApplicationKind::passwords,
                                .window = 2};
    workspace->places = {{1, {0, 0, 800, 600}}, {2, {700, 0, 400, 300}}};
    workspace->shown = {editor, passwords};
    workspace->frontmost = editor;
    switchOn();
    shoot(u"Screenshots/beside.png"_s, u"hunter2"_s);
    ASSERT_TRUE(isTold(1));
    EXPECT_TRUE(notifier->shown.last().body.startsWith(u"editor-screenshot-"_s));
    EXPECT_EQ(std::ranges::count(model.requests(), "/api/generate", &HttpServer::Request::path), 0);

    workspace->places[2] = {100, 0, 400, 300};
    shoot(u"Screenshots/behind.png"_s, u"letter"_s);
    ASSERT_TRUE(isTold(2));
    EXPECT_EQ(notifier->shown.last().body, u"letter.png"_s);
    workspace->shown.clear();
}

TEST_F(ScreenshotMonitorTest, RespectsChangesMadeWhileNaming)
{
    switchOn();
    whileAsked = [this] {
        moveFile(pictures.filePath(u"Screenshots/a.png"_s), pictures.filePath(u"Screenshots/mine.png"_s));
    };
    shoot(u"Screenshots/a.png"_s, u"wrong"_s);
    ASSERT_TRUE(await(happened(&ScreenshotMonitor::shared(), &ScreenshotMonitor::becameIdle, patience)));

    whileAsked = [] { Settings::shared().screenshotRenamerEnabled.set(false); };
    shoot(u"Screenshots/b.png"_s, u"wrong"_s);
    ASSERT_TRUE(await(happened(&ScreenshotMonitor::shared(), &ScreenshotMonitor::becameIdle, patience)));
    EXPECT_EQ(files(), "b.png mine.png");
    EXPECT_TRUE(notifier->shown.isEmpty());
}

TEST_F(ScreenshotMonitorTest, IgnoresRestoredScreenshots)
{
    switchOn();
    shoot(u"Screenshots/Screenshot_20240307_094107.png"_s, u"wrong"_s);
    shoot(u"Screenshots/restored.png"_s, u"wrong"_s);
    QFile restored(pictures.filePath(u"Screenshots/restored.png"_s));
    ASSERT_TRUE(restored.open(QFile::Append));
    ASSERT_TRUE(restored.setFileTime(QDate(2024, 3, 7).startOfDay(), QFile::FileModificationTime));
    ASSERT_TRUE(await(happened(&ScreenshotMonitor::shared(), &ScreenshotMonitor::becameIdle, patience)));
    EXPECT_EQ(files(), "restored.png Screenshot_20240307_094107.png");
    EXPECT_EQ(std::ranges::count(model.requests(), "/api/generate", &HttpServer::Request::path), 0);
}

TEST_F(ScreenshotMonitorTest, WatchesFoldersChosenInScreenshotTools)
{
    switchOn();
    const QString first = today.toString(u"'../website/Screenshot_'yyyy-MM-dd'_09-41-07.png'");
    shoot(first, u"logo"_s);
    const QString website = QDir::home().filePath(u"website"_s);
    writeFile(QDir::home().filePath(u".config/xfce4/xfce4-screenshooter"_s), "screenshot_dir=file:" + website.toUtf8());
    ASSERT_TRUE(isTold(1));
    shoot(first, u"menu"_s);
    ASSERT_TRUE(isTold(2));
    EXPECT_EQ(files(u"../website"_s), "logo.png menu.png");
}
