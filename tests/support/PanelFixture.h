/*
 * Surrounds a FloatingPanel with scripted desktop services and a local model server. The services
 * are installed once per suite and shared by its tests, so SetUp() resets the state that tests
 * rely on. The model server is new for each test. The helpers act on the panel that is currently
 * shown, and apart from isClosed() and says(), those that use it need an open one.
 */
#pragma once

#include "dictation/PasteManager.h"
#include "support/Installed.h"
#include "support/ScriptedMicrophone.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedPointerWatcher.h"
#include "support/ScriptedSecretStore.h"
#include "support/ScriptedWorkspace.h"
#include "support/ShownAlert.h"
#include "support/UseModel.h"
#include "ui/windows/FloatingPanel.h"

#include <QLabel>
#include <QLineEdit>

/// For tests of a `FloatingPanel` that is open above an application in which "old words" are selected.
class PanelFixture : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        install<Microphone, ScriptedMicrophone>(); // the explanation window looks for one
        pointer = install<PointerWatcher, ScriptedPointerWatcher>();
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
        workspace = install<Workspace, ScriptedWorkspace>();
    }

    void SetUp() override
    {
        workspace->frontmost = Application{.name = QStringLiteral("Notes")};
        pasteboard->selected = ScriptedPasteboard::ofText(QStringLiteral("old words"));
        pasteboard->pasted.clear();
        useModel(model);
    }

    void TearDown() override
    {
        await(FloatingPanel::cancelOpenPanel());
        // The model server is a member and outlives this call, so the tasks end while it still
        // exists.
        turnEventLoop(); // lets canceled tasks end
    }

    // The text goes into the JSON as it is, so quotes and line breaks in it must already be
    // escaped.
    static QByteArray reply(const QByteArray& text) { return R"({"response": ")" + text + R"(", "done": true})"; }
    static bool receivesRequest(const HttpServer& server)
    {
        return waitUntil(
            [&] { return !server.requests().empty() && server.requests().back().path == "/api/generate"; });
    }
    static bool isClosed() { return !FloatingPanel::shown(); }
    static void clickElsewhere()
    {
        // Five pixels left of and above the panel's corner is outside it. The pointer has to be
        // there before the signal reports the press.
        QCursor::setPos(FloatingPanel::shown()->pos() - QPoint(5, 5));
        Q_EMIT pointer->pressed();
    }
    static QLineEdit* field() { return FloatingPanel::shown()->findChild<QLineEdit*>(); }

    static void pressKey(Qt::Key key, QWidget* widget = FloatingPanel::shown()->focusWidget())
    {
        // Qt's codes for ASCII keys equal their characters, so Qt::Key_A types "A". Keys such as
        // Return have codes far above 0x80 and carry no text.
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, key < 0x80 ? QString(QChar(char16_t(key))) : QString());
        QApplication::sendEvent(widget, &event);
    }

    static void submit(const QString& text)
    {
        field()->setText(text);
        pressKey(Qt::Key_Return);
    }

    static bool says(const QString& text)
    {
        const auto matches = [&](const QLabel* label) { return label->isVisible() && label->text() == text; };
        return waitUntil([&] {
            // The panel can close while this waits, so it is looked up again on each attempt.
            return !isClosed() && std::ranges::any_of(FloatingPanel::shown()->findChildren<QLabel*>(), matches);
        });
    }

    static inline ScriptedPointerWatcher* pointer;
    static inline ScriptedPasteboard* pasteboard;
    static inline ScriptedWorkspace* workspace;
    HttpServer model;
};
