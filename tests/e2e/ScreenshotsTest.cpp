/*
 * Saves two pictures of the same text into the program's home folder and checks that each one gets
 * renamed. The test plays the model, which records the questions and gives one fixed answer, and
 * the desktop's notification server, whose message shows that a renaming is done. The pictures are
 * saved after the first request to the model, the sign that the program is running.
 */
#include "base/Files.h"
#include "e2e/Program.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/NotificationServer.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QPainter>

using namespace Qt::StringLiterals;

TEST(ScreenshotsTest, NamesScreenshotsAfterTheirText)
{
    const SessionBus session;
    // Load the fonts first: while this process is busy with them, the model that it plays wouldn't answer.
    QImage picture(600, 100, QImage::Format_RGB32);
    picture.fill(Qt::white);
    {
        QPainter painter(&picture);
        painter.setFont({u"Inter"_s, 13});
        painter.drawText(20, 50, u"The harbour opens at nine in March"_s);
    }
    NotificationServer notifications;
    ASSERT_TRUE(notifications.serve());
    HttpServer model;
    model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
    QByteArrayList questions;
    // "Invoice ACME March" has to end up as invoice-acme-march.png: lower case, with hyphens for
    // the spaces.
    model.answer("/api/generate", [&](const HttpServer::Request& request) -> QByteArray {
        questions << request.body;
        return R"({"response": "Invoice ACME March", "done": true})";
    });
    Program quorin;
    quorin.useOllama(model.url(), {{u"screenshotRenamerEnabled"_s, true}});
    quorin.start();
    ASSERT_TRUE(waitUntil([&] { return !model.requests().empty(); })); // it asks for the model once it's running

    const QDate today = QDate::currentDate();
    const QDir pictures(quorin.home() + u"/Pictures"_s);
    ASSERT_TRUE(pictures.mkpath(u"Screenshots"_s));

    ASSERT_TRUE(picture.save(pictures.filePath(today.toString(u"'Screenshot_'yyyyMMdd'_094107.png'"))));
    ASSERT_TRUE(waitUntil([&] { return notifications.body == u"invoice-acme-march.png"; }));
    EXPECT_EQ(notifications.title, u"Screenshot Renamed"_s);
    EXPECT_EQ(pictures.entryList(QDir::Files), QStringList{u"invoice-acme-march.png"_s});
    // The file name doesn't contain these words, so the program must have read them from the
    // picture.
    EXPECT_TRUE(questions.first().contains("The harbour opens at nine in March"));

    // Like GNOME, which first saves the picture under a hidden name.
    const QDir own(pictures.filePath(u"Screenshots"_s));
    // Both renamings end with the same message, so the wait below would otherwise succeed on the
    // first one's.
    notifications.body.clear();
    ASSERT_TRUE(picture.save(own.filePath(u".part.png"_s)));
    moveFile(own.filePath(u".part.png"_s),
             own.filePath(today.toString(u"'Screenshot from 'yyyy-MM-dd' 09-41-07.png'")));
    ASSERT_TRUE(waitUntil([&] { return !notifications.body.isEmpty(); }));
    EXPECT_EQ(own.entryList(QDir::Files | QDir::Hidden), QStringList{u"invoice-acme-march.png"_s});
    // A third question would mean that the picture was also handled under its hidden name.
    EXPECT_EQ(questions.size(), 2);
    EXPECT_EQ(notifications.count, 2);
}
