#include "screenshots/ScreenshotNaming.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedRecognition.h"

#include <gtest/gtest.h>
#include <QDir>

using namespace Qt::StringLiterals;
using namespace ScreenshotNaming;

TEST(ScreenshotNamingTest, TurnsAnyReplyIntoAFilename)
{
    const std::pair<QString, QString> cases[] = {
        {u"Project-Plan.PNG"_s, u"project-plan"_s},
        {u" “budget review”\n"_s, u"budget-review"_s},
        {u"-a - ! - b-"_s, u"a-b"_s},
        {u"../etc/x_y"_s, u"etcxy"_s},
        {u"cafe\u0301 ½ ٣ 1️⃣"_s, u"caf-½-٣"_s},
        {u"Счёт 🙂"_s, {}},
        {QString(100, u'a'), QString(80, u'a')},
        {QString(79, u'a') + u" b"_s, QString(79, u'a')},
    };
    for (const auto& [reply, name] : cases)
        EXPECT_EQ(sanitizeFilename(reply).toStdString(), name.toStdString());

    const QDateTime time(QDate(2026, 3, 2), QTime(15, 7));
    EXPECT_EQ(fallbackFilename(u"Google Chrome"_s, time), u"google-chrome-screenshot-2026-03-02-1507"_s);
    EXPECT_EQ(fallbackFilename(u"微信"_s, time), u"app-screenshot-2026-03-02-1507"_s);
}

TEST(ScreenshotNamingTest, PromptsPreferTextToLabels)
{
    const ScreenshotContent text{QString(1200, u'x'), {u"receipt"_s}};
    const QString block = u"Screenshot text content:\n%1\n"_s.arg(QString(500, u'x'));
    EXPECT_EQ(servicePrompt(text, u"%3"_s).mid(430), u"%3\n"_s + block);
    EXPECT_EQ(organizerPrompt(text).mid(332), block);

    const ScreenshotContent labels{{}, {u"receipt"_s, u"paper"_s}};
    EXPECT_EQ(servicePrompt(labels, {}).mid(93),
              u"Image classification hints (raw machine labels): receipt, paper\n"_s);
    EXPECT_EQ(organizerPrompt(labels).mid(93), u"Image classification hints: receipt, paper\n"_s);
}

TEST(ScreenshotNamingTest, IgnoresShortTextAndUncertainLabels)
{
    install<TextRecognizer, ScriptedScreenshotReader>();
    auto* classifier = install<ImageClassifier, ScriptedImageClassifier>();
    const auto read = [](const QString& text) {
        saveScreenshot(QDir::home().filePath(u"a.png"_s), text);
        return await(ScreenshotOCRService::shared().read(QDir::home().filePath(u"a.png"_s)));
    };
    EXPECT_TRUE(read(QString(24, u'x')).isEmpty());
    EXPECT_EQ(read(QString(25, u'x')).text, QString(25, u'x'));

    const std::pair<QList<ImageLabel>, QString> cases[] = {
        {{{u"grass"_s, 0.4F}, {u"outdoor"_s, 0.9F}, {u"sky"_s, 0.5F}}, u"outdoor sky"_s},
        {{{u"Document"_s, 0.9F}, {u"Receipt"_s, 0.3F}, {u"cat"_s, 0.29F}}, u"Receipt"_s},
        {{{u"sky"_s, 1}, {u"d"_s, 0.5F}, {u"c"_s, 0.5F}, {u"b"_s, 0.5F}, {u"a"_s, 0.6F}}, u"a d c"_s},
    };
    for (const auto& [labels, chosen] : cases) {
        classifier->labels = labels;
        EXPECT_EQ(read({}).labels.join(u' '), chosen); // even though the text recognition fails
    }
}
