#include "ai/prompts/Prompt.h"
#include "base/Error.h"
#include "config/Settings.h"
#include "platform/TextRecognizer.h"
#include "platform/WindowCamera.h"
#include "screen/ScreenCaptureService.h"
#include "screen/ScreenContextInjector.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QLabel>
#include <QPainter>
#include <QWindow>

using namespace Qt::StringLiterals;

namespace {
const QStringList lines{u"The harbour opens at nine"_s, u"Bring the green folder"_s, u"Lunch is on the second floor"_s,
                        u"Nobody parks in the yard"_s,  u"Questions go to Martha"_s, u"The last train leaves early"_s};

QStringList recognized(const QImage& picture)
{
    return await(TextRecognizer::shared().recognize(picture));
}

QImage page(QSize size, Qt::GlobalColor paper, Qt::GlobalColor ink, const QStringList& text)
{
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(paper);
    QPainter painter(&picture);
    painter.setFont({u"Inter"_s, 13});
    painter.setPen(ink);
    painter.drawText(picture.rect().adjusted(20, 20, 0, 0), text.join(u'\n'));
    return picture;
}
} // namespace

TEST(WindowTextTest, ReadsLinesInOrder)
{
    EXPECT_EQ(recognized(page({600, 300}, Qt::white, Qt::black, lines)), lines);
    EXPECT_EQ(recognized(page({600, 300}, Qt::black, Qt::white, lines)), lines);
    EXPECT_EQ(recognized(page({5000, 300}, Qt::white, Qt::black, lines)), lines);
    EXPECT_EQ(recognized(page({600, 300}, Qt::white, Qt::black, lines.first(1))), lines.first(1));
    EXPECT_EQ(recognized(page({600, 300}, Qt::white, Qt::black, {})), QStringList());
}

TEST(WindowTextTest, ReportsMissingLanguageData)
{
    const QTemporaryDir emptyFolder;
    qputenv("TESSDATA_PREFIX", emptyFolder.path().toUtf8());
    EXPECT_THROW(recognized(page({600, 300}, Qt::white, Qt::black, lines)), Error);
    qunsetenv("TESSDATA_PREFIX");
}

TEST(WindowTextTest, ReadsCoveredButNotClosedWindows)
{
    QLabel window(lines.join(u'\n'));
    window.setFont({u"Inter"_s, 13});
    window.setGeometry(100, 100, 600, 300);
    window.setMargin(20);
    window.show();
    ASSERT_TRUE(waitUntil([&] { return window.isActiveWindow(); }));
    QLabel cover(u"Not this text"_s);
    cover.setGeometry(50, 50, 800, 500);
    cover.show();
    ASSERT_TRUE(waitUntil([&] { return cover.isActiveWindow(); }));

    const Application application{
        .name = {}, .bundleIdentifier = {}, .nativeIdentifier = {}, .window = quint32(window.winId())};
    const auto picture = [&] { return await(WindowCamera::shared().picture(application)); };
    EXPECT_TRUE(waitUntil([&] { return recognized(picture()) == lines; }));
    window.showMinimized();
    EXPECT_TRUE(waitUntil([&] { return picture().isNull(); }));
    window.windowHandle()->destroy();
    EXPECT_TRUE(picture().isNull());
}

TEST(WindowTextTest, HidesVisibleAPIKeysFromCloudModels)
{
    install<SecretStore, ScriptedSecretStore>();
    Settings::shared().screenContextEnabled.set(true);
    Settings::shared().screenContextPrivacyMode.set(false);
    const auto prepend = [](QString text, PromptRequest request, std::stop_token) -> Task<QString> {
        co_return ScreenContextInjector::prependContext(text, request);
    };
    PromptEnrichers::set({{ContextBlock::screen, prepend}});
    QLabel window;
    window.setFont({u"JetBrains Mono"_s, 12});
    window.setGeometry(100, 100, 900, 300);
    window.setMargin(20);
    window.show();
    const Application editor{.name = u"Kate"_s,
                             .bundleIdentifier = u"org.kde.kate"_s,
                             .nativeIdentifier = u"kate"_s,
                             .kind = ApplicationKind::editor,
                             .window = quint32(window.winId())};
    const auto isSent = [&](const QString& newText, AIProvider provider) {
        window.setText(lines.join(u'\n') + u'\n' + newText);
        EXPECT_TRUE(waitUntil([&] {
            const auto context = await(ScreenCaptureService::shared().captureCurrentScreen(editor));
            return context && context->text.contains(newText.left(5));
        }));
        return await(finishedPrompt({u"Tell them when it opens. Thank Martha, too."_s,
                                     {.background = Background::personal},
                                     provider,
                                     {}},
                                    {ContextBlock::screen}))
            .text.contains(u"harbour");
    };
    EXPECT_TRUE(isSent(u"Nothing to hide"_s, AIProvider::openAI));
    const QString key = u"token = sk-ant-api03-Zk8Qw3Er7Ty2Ua9Sd4Fg6Hj5Xc8Vb3Nm7Pq2Rs4Tu6Wx"_s;
    EXPECT_FALSE(isSent(key, AIProvider::openAI)) << ScreenCaptureService::shared().latestContext()->text.toStdString();
    EXPECT_TRUE(isSent(key, AIProvider::ollama));
}
