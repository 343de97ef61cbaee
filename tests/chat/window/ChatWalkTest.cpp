/*
 * Runs the whole chat window for a minute under random input while a local HTTP server plays the
 * model. The walker first scripts the server's answers, then each step performs one action on the
 * window or the chat. Between steps the test waits in the event loop, so that answers, alerts and
 * delayed work mix with the input. Scripts, actions and pauses draw from one generator, so a
 * change to any of them also changes what a known seed does afterwards.
 */
#include "base/Json.h"
#include "chat/ShowChat.h"
#include "chat/window/ChatWindowController.h"
#include "chat/window/composer/ChatInputView.h"
#include "chat/window/composer/ModelPicker.h"
#include "chat/window/conversation/ConversationView.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"
#include "support/UseModel.h"

#include <QFileDialog>
#include <QListView>
#include <QRandomGenerator>
#include <QScrollBar>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
/// Clicks, types, and scrolls in the chat's window at random. Only a crash or a report from the sanitizers is a
/// failure. The same seed leads to almost the same steps again.
class Walker
{
public:
    Walker(quint32 seed, ChatController& chat, ChatHistoryStore& history, QWidget& window, HttpServer& model)
        : m_random(seed), m_chat(chat), m_history(history), m_window(window)
    {
        // These answers use up random numbers before the first step.
        for (int i = 0; i < 300; ++i)
            writeAnswer(model.on("/api/generate"));
        model.answer("/api/generate", Json::compact(QJsonObject{{u"response"_s, u"Yes."_s}, {u"done"_s, true}}));
    }

    void step()
    {
        // An open alert comes first, as the window behind it shouldn't be used until it is closed.
        // Message alerts are rejected half of the time, file dialogs always.
        if (QDialog* const alert = shownAlert())
            return oneIn(2) || qobject_cast<QFileDialog*>(alert) ? alert->reject() // one of its buttons creates folders
                                                                 : click(alert);
        switch (below(10)) {
        case 0:
            return click(&m_window);
        case 1:
            // Gives a width from 750 to 1349 and a height from 400 to 899.
            return m_window.resize(750 + below(600), 400 + below(500));
        case 2:
            return m_chat.showFollowUpStatus(words());
        case 3:
            return showChat(m_chat, m_history, words(), words());
        case 4:
            return pressKey(m_window.findChild<QListView*>(), Qt::Key_Delete);
        case 5:
        case 6: {
            auto* const list = m_window.findChild<QListView*>();
            // The signal is emitted directly, without a mouse event. With an empty list, below(0)
            // is 0 and row 0 is still asked for.
            return Q_EMIT list->clicked(list->model()->index(below(list->model()->rowCount()), 0));
        }
        case 7: {
            QScrollBar* const bar = m_window.findChild<ConversationView*>()->verticalScrollBar();
            // The + 1 makes the very end of the conversation reachable.
            return bar->setValue(below(bar->maximum() + 1));
        }
        default:
            auto* const input = m_window.findChild<ChatInputView*>();
            input->insertPlainText(words());
            if (oneIn(2))
                pressKey(input, Qt::Key_Return);
        }
    }

    // Returns a number from 0 to limit - 1, and 0 if the limit is 0 or negative.
    int below(int limit) { return m_random.bounded(std::max(limit, 1)); }

private:
    bool oneIn(int count) { return below(count) == 0; }
    QString words() { return u"Some words. "_s.repeated(1 + below(9)) + u"\n\n- item"_s.repeated(below(9)); }

    /// Sends the answer in pieces. Some answers are interrupted.
    void writeAnswer(HttpServer::Answer& answer)
    {
        // Sends one to five pieces. Only the last says that it is done, so an answer can also
        // break off after it was complete.
        for (int pieces = 1 + below(5); pieces > 0; --pieces) {
            answer.pause(std::chrono::milliseconds(below(50)));
            answer.send(Json::compact(QJsonObject{{u"response"_s, words()}, {u"done"_s, pieces == 1}}) + '\n');
        }
        oneIn(5) ? answer.breakOff() : answer.finish();
    }

    void click(QWidget* window)
    {
        QList<QAbstractButton*> buttons = window->findChildren<QAbstractButton*>();
        buttons.removeIf([](QAbstractButton* button) {
            // The model picker's menu would block the test.
            return !button->isVisible() || !button->isEnabled() || qobject_cast<ModelPicker*>(button);
        });
        if (!buttons.isEmpty())
            buttons.at(below(int(buttons.size())))->click();
    }

    static void pressKey(QWidget* widget, int key)
    {
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
        QApplication::sendEvent(widget, &event);
    }

    QRandomGenerator m_random;
    ChatController& m_chat;
    ChatHistoryStore& m_history;
    QWidget& m_window;
};
} // namespace

TEST(ChatWalkTest, SurvivesRandomClicksAndTyping)
{
    install<SecretStore, ScriptedSecretStore>();
    install<Pasteboard, ScriptedPasteboard>();
    const quint32 seed = QRandomGenerator::global()->generate();
    // The seed is flushed before anything can crash, so that it can be read afterwards.
    std::cout << "Seed: " << seed << std::endl;

    HttpServer model;
    useModel(model);
    const QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    ChatHistoryStore history(folder.path(), keychain);
    ChatController chat(history);
    ChatWindowController window(chat, history);
    window.showWindow();
    Walker walker(seed, chat, history, window, model);
    for (const QDeadlineTimer end(60s); !end.hasExpired();) {
        walker.step();
        // Waits up to 29 ms. With 0 ms the next action follows almost at once.
        await(sleepFor(std::chrono::milliseconds(walker.below(30))));
    }
}
