/*
 * Follows updates from the published manifest to the opened package, against a local HTTPS server.
 * The fixture signs the version together with the package's hash, and gives the checker the
 * matching public key. Tests change the manifest, the server's answers or the disk, then look at
 * the settings view, the alerts, the badge and the Downloads folder. A check has to find an update
 * before a download can start, which is what publish() is for.
 */
#include "updates/UpdateChecker.h"

#include "app/Connections.h"
#include "base/Ed25519.h"
#include "base/Files.h"
#include "base/Json.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "panel/SettingsContentView.h"
#include "support/Await.h"
#include "support/FullDisk.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedSecretStore.h"
#include "support/ScriptedStatusItem.h"
#include "support/ShownAlert.h"
#include "ui/markdown/MarkdownView.h"
#include "updates/CheckForUpdatesButton.h"

#include <gmock/gmock.h>
#include <QCryptographicHash>
#include <QDir>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

class UpdateCheckerTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        QCoreApplication::setApplicationVersion(u"1.9"_s);
        install<SecretStore, ScriptedSecretStore>();
        desktop = install<Desktop, ScriptedDesktop>();
        item = install<StatusItem, ScriptedStatusItem>();
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
    }

    UpdateCheckerTest()
    {
        // The scripted desktop belongs to the whole suite, and downloads and settings outlast a
        // test, so what the last test left is cleared first.
        desktop->opened.clear();
        downloads.removeRecursively();
        Settings::shared().dismissedUpdateVersion.set({});
        connectUpdates(checker);
    }

    // The signed text is the version, a line break and the package's SHA-256 hash in hex, so a
    // signature fits just one pair of version and package.
    QString signatureOf(const QByteArray& version) const
    {
        const QByteArray hash = QCryptographicHash::hash(package, QCryptographicHash::Sha256).toHex();
        return QString::fromLatin1(Ed25519::sign(version + '\n' + hash, key).toBase64());
    }

    QByteArray manifest(const QJsonObject& changes = {}) const
    {
        QJsonObject members{{u"latest"_s, u"1.10"_s},
                            {u"downloadURL"_s, server.url() + u"/quorin.deb"_s},
                            {u"releaseNotes"_s, u"## New\n- Faster"_s},
                            {u"signature"_s, signatureOf("1.10")}};
        // The signature stays the one for 1.10 unless it is changed too, so changing only the
        // version gives a manifest whose download can't be verified.
        for (const QString& name : changes.keys())
            members[name] = changes[name];
        return Json::compact(members);
    }

    void publish(const QJsonObject& changes = {})
    {
        server.answer("/version.json", manifest(changes));
        await(checker.checkForUpdates());
    }

    /// Clicks this button in the next alert, and returns the alert's text.
    static std::string answerAlert(const QString& button = u"OK"_s)
    {
        if (!waitUntil(shownAlert))
            return "no alert";
        const std::string text = shownText().toStdString();
        press(button);
        return text;
    }

    static void click(const QWidget& window, const QString& text)
    {
        for (auto* button : window.findChildren<QAbstractButton*>()) {
            // isVisibleTo() also works while the window itself hasn't been shown, as in tests that
            // only create the settings view, and still skips buttons in hidden parts.
            if (button->isVisibleTo(&window) && button->text() == text)
                return button->click();
        }
        ADD_FAILURE() << "no button " << qPrintable(text);
    }

    // Hidden files count too, so a partial download under a hidden name would be noticed.
    QStringList saved() const { return downloads.entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot); }

    static inline ScriptedDesktop* desktop;
    static inline ScriptedStatusItem* item;
    static inline ScriptedKeyWatcher* keys;
    const QByteArray package = QByteArray(100'000, 'p');
    const QByteArray key = Ed25519::newPrivateKey();
    QDir downloads = QDir::home().filePath(u"Downloads"_s);
    HttpServer server{HttpServer::Encryption::selfSigned};
    // Built from the server and the key, so it must be declared after both. The certificate is
    // self-signed, and its hash tells the checker which one to expect.
    UpdateChecker checker{{server.url(), Ed25519::publicKey(key), server.certificateHash()}};
};

TEST_F(UpdateCheckerTest, DownloadsVerifiesAndOpensUpdates)
{
    keys->canWatchKeys = false;
    SettingsContentView settings(checker);
    EXPECT_TRUE(shows(settings, u"Pasting and code selection won't work"_s));
    publish();
    EXPECT_TRUE(item->hasBadge);
    EXPECT_TRUE(shows(settings, u"Version 1.10 is available"_s));
    EXPECT_FALSE(shows(settings, u"Pasting and code selection won't work"_s));
    click(settings, u"What's New"_s);
    EXPECT_TRUE(settings.findChild<MarkdownView*>()->isVisibleTo(&settings));

    writeFile(downloads.filePath(u"quorin.deb"_s), "older");
    HttpServer::Answer& answer = server.on("/quorin.deb");
    // Sends 42,500 of the 100,000 promised bytes, which is 42.5% and is shown as 42%. The rest is
    // held back to keep the download under way.
    answer.sendRaw("HTTP/1.1 200 OK\r\nContent-Length: 100000\r\n\r\n" + package.first(42'500));
    click(settings, u"Download"_s);
    ASSERT_TRUE(waitUntil([&] { return shows(settings, u"42%"_s); }));
    // Another check during a download must neither reset its progress nor touch the older file.
    await(checker.checkForUpdates());
    EXPECT_TRUE(shows(settings, u"42%"_s));
    EXPECT_EQ(readFile(downloads.filePath(u"quorin.deb"_s)), "older");

    answer.sendRaw(package.sliced(42'500));
    ASSERT_TRUE(waitUntil([] { return !desktop->opened.isEmpty(); }));
    EXPECT_TRUE(readFile(desktop->opened.first().toLocalFile()) == package);
    EXPECT_EQ(saved(), QStringList{u"quorin.deb"_s});
}

TEST_F(UpdateCheckerTest, AsksForARestartOnceTheUpdateIsInstalled)
{
    const QString program = QDir::home().filePath(u"quorin"_s);
    writeFile(program, "old");
    QFile::link(program, QDir::home().filePath(u"running"_s));
    UpdateChecker running({server.url(), {}, server.certificateHash()}, QDir::home().filePath(u"running"_s));
    publish();
    await(running.checkForUpdates());
    SettingsContentView settings(running);
    settings.show();
    EXPECT_TRUE(shows(settings, u"Update Available"_s));

    // Stands for an installer replacing the program, which the checker knows by a link to it. The
    // view has to change without another check.
    QFile::remove(program);
    EXPECT_TRUE(waitUntil([&] { return shows(settings, u"Update Installed"_s); }));
    CheckForUpdatesButton button(running);
    button.click();
    EXPECT_THAT(answerAlert(), HasSubstr("Update Installed"));
}

TEST_F(UpdateCheckerTest, ShowsTheLocationOfUnopenedPackages)
{
    server.answer("/quorin.deb", package);
    // A null signature makes the package unverified: it is saved, but the user is told where it is
    // instead of having it opened.
    publish({{u"signature"_s, QJsonValue()}});
    checker.downloadUpdate();
    EXPECT_THAT(answerAlert(), testing::AllOf(HasSubstr("Unverified"), HasSubstr("Downloads/quorin.deb")));

    publish();
    // Here the manifest is signed, but the checker has no key to verify it with, which has the
    // same result.
    UpdateChecker keyless({server.url(), {}, server.certificateHash()});
    await(keyless.checkForUpdates());
    keyless.downloadUpdate();
    EXPECT_THAT(answerAlert(), HasSubstr("Unverified"));

    desktop->hasPrograms = false;
    checker.downloadUpdate();
    EXPECT_THAT(answerAlert(), testing::AllOf(HasSubstr("no program on this computer can open it"),
                                              HasSubstr("Downloads/quorin.deb")));
    desktop->hasPrograms = true;
    EXPECT_TRUE(desktop->opened.isEmpty());
}

TEST_F(UpdateCheckerTest, ReportsFailedDownloadsWithoutLeavingFiles)
{
    writeFile(downloads.filePath(u"folder/mine"_s), "mine");
    for (const char* path : {"/quorin.deb", "/folder"})
        server.answer(path, package);
    server.answer("/portal.deb", "<html>Sign in</html>");
    server.on("/broken.deb").send("half").breakOff();
    const auto at = [&](const QString& path) { return QJsonObject{{u"downloadURL"_s, server.url() + path}}; };
    // File names are taken from the decoded URL: "%2e%2e" is "..", and "folder%2Fmine" would lead
    // into the folder and overwrite the user's file. The signature for 1.8 is genuine but belongs
    // to another version. The sign-in page arrives like a successful download, so only the
    // signature gives it away. The last case leaves the manifest alone and runs out of disk space.
    const std::tuple<QJsonObject, const char*, bool> cases[] = {
        {{{u"signature"_s, signatureOf("1.8")}}, "signature", false},
        {at(u"/portal.deb"_s), "signature", false},
        {at(u"/missing.deb"_s), "Update server unavailable", false},
        {at(u"/broken.deb"_s), "was lost", false},
        {{{u"downloadURL"_s, u"http://127.0.0.1:9/quorin.deb"_s}}, "HTTPS", false},
        {at(u"/"_s), "doesn't include a file name", false},
        {at(u"/a/%2e%2e"_s), "doesn't include a file name", false},
        {at(u"/folder%2Fmine"_s), "doesn't include a file name", false},
        {at(u"/folder"_s), "directory", false},
        {{}, "quorin.deb: ", true},
    };
    for (const auto& [changes, reason, isDiskFull] : cases) {
        publish(changes);
        // The disk is full only from the download to its alert, so it can't disturb publishing or
        // the checks below.
        std::optional<FullDisk> disk;
        if (isDiskFull)
            disk.emplace(50'000);
        checker.downloadUpdate();
        const std::string alert = answerAlert();
        disk.reset();
        EXPECT_THAT(alert, HasSubstr(reason));
        EXPECT_TRUE(checker.lastError() && !checker.isDownloading()) << reason;
        EXPECT_EQ(saved(), QStringList{u"folder"_s}) << reason;
    }
    EXPECT_EQ(readFile(downloads.filePath(u"folder/mine"_s)), "mine");
    EXPECT_TRUE(desktop->opened.isEmpty());
}

TEST_F(UpdateCheckerTest, CancelingDoesNotStopTheNextDownload)
{
    publish();
    // This answer isn't finished, so the first download is still open when it is canceled.
    server.on("/quorin.deb").send("half");
    HttpServer::Answer& second = server.on("/quorin.deb");
    checker.downloadUpdate();
    // Request 1 was the check in publish(), so 2 and 3 are the downloads.
    ASSERT_TRUE(server.waitForRequests(2));
    checker.cancelDownload();
    checker.downloadUpdate();
    ASSERT_TRUE(server.waitForRequests(3));
    // The end of the canceled request must not be taken for the end of the new one.
    EXPECT_TRUE(checker.isDownloading());

    second.send(package).finish();
    ASSERT_TRUE(waitUntil([] { return !desktop->opened.isEmpty(); }));
    EXPECT_FALSE(checker.lastError() || shownAlert());
}

TEST_F(UpdateCheckerTest, FailedChecksPreserveTheKnownVersion)
{
    publish();
    // The last body would be valid JSON, as spaces may follow the object, so its size of more than
    // 5 MiB is the reason to reject it and its version 3.
    const std::pair<QByteArray, int> answers[] = {
        {manifest(), 404},
        {"<html>Sign in</html>", 200},
        {manifest({{u"latest"_s, 2}}), 200},
        {manifest({{u"localizedReleaseNotes"_s, QJsonObject{{u"en"_s, 1}}}}), 200},
        {manifest({{u"latest"_s, u"3"_s}}) + QByteArray(5 << 20, ' '), 200},
    };
    for (const auto& [body, status] : answers) {
        server.answer("/version.json", body, status);
        await(checker.checkForUpdates());
        EXPECT_EQ(checker.lastError(),
                  status == 200 ? u"Invalid response from update server"_s : u"Update server unavailable"_s);
        EXPECT_EQ(checker.availableUpdate().value_or(UpdateInfo()).latest, u"1.10"_s);
    }
}

TEST_F(UpdateCheckerTest, ManualChecksAlwaysReportAResult)
{
    CheckForUpdatesButton button(checker);
    HttpServer::Answer& answer = server.on("/version.json");
    start(checker.checkForUpdates(), "checking");
    ASSERT_TRUE(server.waitForRequests());
    // The click joins the check that is already running: the button is disabled, and the alert
    // waits for the answer.
    button.click();
    EXPECT_FALSE(shownAlert() || button.isEnabled());
    answer.send(manifest()).finish();
    EXPECT_THAT(answerAlert(u"Skip This Version"_s), HasSubstr("Version 1.10"));
    EXPECT_TRUE(waitUntil([] { return !item->hasBadge; }));

    // The running 1.9 is below the minimum of 1.9.1, so this update can't be skipped.
    server.answer("/version.json", manifest({{u"latest"_s, u"2"_s}, {u"minimumVersion"_s, u"1.9.1"_s}}));
    button.click();
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(item->hasBadge && !shownButton(u"Skip This Version"_s));
    shownAlert()->reject();

    // 1.9.0 equals 1.9, as missing parts count as zero.
    server.answer("/version.json", manifest({{u"latest"_s, u"1.9.0"_s}}));
    button.click();
    EXPECT_THAT(answerAlert(), HasSubstr("Up to Date"));
    EXPECT_FALSE(item->hasBadge);

    server.answer("/version.json", "", 500);
    button.click();
    EXPECT_THAT(answerAlert(), HasSubstr("Update server unavailable"));
}
