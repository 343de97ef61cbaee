#include "remote/window/RemoteHostProviderPanel.h"

#include "ai/CurrentAIService.h"
#include "chat/window/composer/ModelPicker.h"
#include "companion/pairing/CompanionPairingQR.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "panel/provider/AIProviderConfigView.h"
#include "platform/Camera.h"
#include "remote/PairedComputer.h"
#include "remote/RemoteQuorinMacService.h"
#include "remote/window/ManualPairingForm.h"
#include "support/ShownAlert.h"
#include "ui/controls/Button.h"

#include <QLineEdit>
#include <QMenu>
#include <QPlainTextEdit>

namespace {

struct ScriptedCamera : Camera
{
    QImage picture;
    std::optional<CameraError> failure;
    bool isOn = false;

    Task<> streamFrames(std::function<void(const QImage&)> onFrame, std::stop_token stop) override
    {
        if (failure)
            throw *failure;
        isOn = true;
        while (co_await sleepFor(1ms, stop) && !stop.stop_requested())
            onFrame(picture);
        isOn = false;
    }
};

void click(const QWidget& window, const QString& text)
{
    for (auto* button : window.findChildren<QAbstractButton*>()) {
        if (button->isVisible() && button->text() == text)
            return button->click();
    }
    ADD_FAILURE() << "no button " << qPrintable(text);
}

bool eventuallyShows(const QWidget& window, const QString& text)
{
    return waitUntil([&] { return shows(window, text); });
}

} // namespace

class RemoteHostProviderPanelTest : public PairedComputer
{
protected:
    static void SetUpTestSuite()
    {
        PairedComputer::SetUpTestSuite();
        Camera::install(std::unique_ptr<Camera>(camera = new ScriptedCamera));
    }

    QDialog& openSheet(const QString& method)
    {
        panel.show();
        EXPECT_TRUE(eventuallyShows(panel, u"No remote computer paired yet."_s));
        click(panel, u"Pair a Remote Computer"_s);
        click(*shownAlert(), method);
        return *shownAlert();
    }

    static inline ScriptedCamera* camera = nullptr;
    RemoteHostProviderPanel panel;
};

TEST_F(RemoteHostProviderPanelTest, TurnsOffTheCameraAfterPairing)
{
    server.answer("/api/tags", R"({"models": [{"name": "b"}, {"name": "a"}, {}]})");
    camera->failure.emplace(CameraError::Kind::unavailable, u"Device or resource busy"_s);
    QDialog& sheet = openSheet(u"Scan QR code"_s);
    ASSERT_TRUE(eventuallyShows(sheet, u"Camera unavailable: Device or resource busy"_s));

    camera->failure.reset();
    camera->picture = CompanionPairingQR::image({.token = u"token"_s,
                                                 .host = u"127.0.0.1"_s,
                                                 .port = quint16(QUrl(server.url()).port()),
                                                 .certFingerprint = QString::fromLatin1(server.certificateHash()),
                                                 .macPubkeyFingerprint = u"ab12"_s},
                                                400);
    click(sheet, u"Start over"_s);
    click(sheet, u"Scan QR code"_s);
    ASSERT_TRUE(eventuallyShows(sheet, u"Paired with 127.0.0.1"_s));
    EXPECT_TRUE(waitUntil([] { return !camera->isOn; }));
    EXPECT_EQ(std::ranges::count(server.requests(), "/pair", &HttpServer::Request::path), 1);
    click(sheet, u"Done"_s);

    auto* models = panel.findChild<QComboBox*>();
    ASSERT_TRUE(waitUntil([&] { return models->isVisible() && models->count() == 2; }));
    EXPECT_EQ(models->itemText(0), u"a"_s);
    EXPECT_EQ(models->currentIndex(), -1);
    await(store.updateModel(u"gone"_s));
    EXPECT_TRUE(eventuallyShows(panel, u"gone is no longer installed"_s));
}

TEST_F(RemoteHostProviderPanelTest, FinishesPairingAfterTheSheetCloses)
{
    HttpServer slow(HttpServer::Encryption::selfSigned);
    HttpServer::Answer& answer = slow.on("/pair");
    const QPointer sheet = &openSheet(u"Paste pairing JSON"_s);
    sheet->findChild<QPlainTextEdit*>()->setPlainText(u"\n"_s + codeOf(slow) + u"\n\n"_s);
    click(*sheet, u"Pair"_s);
    ASSERT_TRUE(slow.waitForRequests());
    click(*sheet, u"Cancel"_s);
    ASSERT_TRUE(waitUntil([&] { return !sheet; }));

    answer.send(R"({"ok": true})").finish();
    EXPECT_TRUE(eventuallyShows(panel, u"Couldn't list models on the remote computer: "_s));
    EXPECT_TRUE(store.current());
}

TEST_F(RemoteHostProviderPanelTest, ReplacesAnExpiredCode)
{
    QDialog& sheet = openSheet(u"Paste pairing JSON"_s);
    sheet.findChild<QPlainTextEdit*>()->setPlainText(u"expired"_s);
    click(sheet, u"Pair"_s);
    ASSERT_TRUE(eventuallyShows(sheet, u"Pairing failed"_s));
    click(sheet, u"Start over"_s);
    click(sheet, u"Paste pairing JSON"_s);
    auto* const code = qobject_cast<QPlainTextEdit*>(sheet.focusWidget());
    ASSERT_TRUE(code);
    code->insertPlainText(u"new"_s);
    EXPECT_EQ(code->toPlainText(), u"new"_s);
    sheet.reject();
}

TEST_F(RemoteHostProviderPanelTest, ValidatesManuallyEnteredValues)
{
    ManualPairingForm form;
    const auto type = [&](const QString& label, const QString& text) {
        controlNamed<QLineEdit>(form, label)->setText(text);
    };
    form.setAddress({u"127.0.0.1"_s, 1});
    type(u"Pairing token"_s, u" token "_s);
    type(u"Cert fingerprint"_s, QString::fromLatin1(server.certificateHash()));
    type(u"Computer key fingerprint"_s, u" "_s);
    EXPECT_FALSE(form.findChild<Button*>()->isEnabled());
    type(u"Computer key fingerprint"_s, u"sha256:ab12"_s);
    EXPECT_TRUE(form.findChild<Button*>()->isEnabled());

    for (const QString& port : {u"0"_s, u"65536"_s, u"-1"_s, u"80a"_s}) {
        type(u"Port"_s, port);
        EXPECT_THAT(failureOf([&] { form.payload(); }), testing::HasSubstr("Port must be")) << qPrintable(port);
    }
    type(u"Port"_s, u" +%1 "_s.arg(QUrl(server.url()).port()));
    await(PairedHostPairing::performPairing(form.payload()));
    EXPECT_EQ(Json::parseObject(server.requests().back().body).value(u"pairing_token").toString(), u"token"_s);
}

TEST_F(RemoteHostProviderPanelTest, IgnoresModelsFromThePreviousPairing)
{
    server.on("/api/tags");
    pair(codeOf(server));
    panel.show();
    ASSERT_TRUE(server.waitForRequests(2));

    HttpServer next(HttpServer::Encryption::selfSigned);
    next.answer("/pair", R"({"ok": true})");
    next.answer("/api/tags", R"({"models": [{"name": "new"}]})");
    pair(codeOf(next));
    EXPECT_TRUE(server.waitUntilDisconnected());
    EXPECT_TRUE(waitUntil([&] { return panel.findChild<QComboBox*>()->itemText(0) == u"new"; }));
    EXPECT_FALSE(shows(panel, u"Couldn't"_s));
}

TEST_F(RemoteHostProviderPanelTest, SelectsTheOnlyModelIfLocal)
{
    const struct
    {
        QString name;
        QByteArray otherFields;
        bool isChosen;
    } cases[] = {
        {u"gpt-oss:120b-cloud"_s, "", false},
        {u"writer:latest"_s, R"(, "remote_host": "https://x")", false},
        {u"phi3:latest"_s, "", true},
    };
    for (const auto& [name, otherFields, isChosen] : cases) {
        HttpServer other(HttpServer::Encryption::selfSigned);
        other.answer("/pair", R"({"ok": true})");
        other.answer("/api/tags", R"({"models": [{"name": ")" + name.toUtf8() + '"' + otherFields + "}]}");
        panel.show();
        pair(codeOf(other));
        auto* models = panel.findChild<QComboBox*>();
        ASSERT_TRUE(waitUntil([&] { return models->isVisible() && models->itemText(0) == name; }));
        EXPECT_TRUE(waitUntil([&] { return store.current()->model == (isChosen ? name : QString()); }))
            << qPrintable(name);
    }
}

TEST_F(RemoteHostProviderPanelTest, ListsModelsEvenIfSavingThePairingFails)
{
    server.answer("/api/tags", R"({"models": [{"name": "phi3:latest"}]})");
    pair(codeOf(server));
    keyring->refusesWrites = true;
    panel.show();
    ASSERT_TRUE(waitUntil(shownAlert));
    keyring->refusesWrites = false;
    shownAlert()->reject();
    auto* models = panel.findChild<QComboBox*>();
    ASSERT_TRUE(waitUntil([&] { return models->isVisible(); }));
    EXPECT_EQ(models->itemText(0), u"phi3:latest"_s);
}

TEST_F(RemoteHostProviderPanelTest, ExplainsThatRemoteJudgesAreUnsupported)
{
    Settings::shared().judgeProvider.set(int(AIProvider::quorinRemote));
    const AIProviderConfigView judge(AIProviderConfigView::Storage::judge());
    EXPECT_TRUE(shows(judge, u"can't be the judge"_s));
    EXPECT_FALSE(judge.findChild<RemoteHostProviderPanel*>());
}

TEST_F(RemoteHostProviderPanelTest, UpdatesTheChatsModelPicker)
{
    AIServiceFactory::setRemoteComputer(RemoteQuorinMacService::asRemoteComputer());
    HttpServer withoutModels;
    Settings::shared().ollamaBaseURL.set(withoutModels.url());
    ModelPicker picker;
    QObject::connect(&store, &PairedHostStore::remoteHostDidChange, &picker,
                     [] { CurrentAIService::shared().followPairing(); });
    const auto offers = [&](const QString& model) {
        Q_EMIT picker.menu()->aboutToShow();
        return std::ranges::count(picker.menu()->actions(), model, &QAction::text) == 1;
    };
    pair(codeOf(server));
    EXPECT_TRUE(waitUntil([&] { return offers(u"Quorin Computer (Remote)"_s); }));
    await(store.updateModel(u"phi3"_s));
    EXPECT_TRUE(waitUntil([&] { return offers(u"phi3"_s); }));
    await(store.revoke());
    EXPECT_FALSE(offers(u"phi3"_s) || offers(u"Quorin Computer (Remote)"_s));
}
