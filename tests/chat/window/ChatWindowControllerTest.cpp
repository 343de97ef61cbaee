/*
 * Drives a real chat window against a local HTTP server that plays the model, and checks what the
 * window shows, what is stored and what is sent. Typically a test scripts an answer, asks a
 * question through the input field, and polls until the expected views are visible, as answers
 * arrive through the event loop. Leaving a scripted answer unfinished keeps the chat busy for as
 * long as a test needs. Each test gets its own server, history folder and window, but settings,
 * drafts and the pasteboard are shared by the process, so tests must put back what they change
 * there.
 */
#include "chat/window/ChatWindowController.h"

#include "base/Files.h"
#include "base/Json.h"
#include "chat/ChatPrompt.h"
#include "chat/ShowChat.h"
#include "chat/window/AttachmentTag.h"
#include "chat/window/ChatDropTargetView.h"
#include "chat/window/composer/ChatInputView.h"
#include "chat/window/composer/Composer.h"
#include "chat/window/composer/ModelPicker.h"
#include "chat/window/conversation/ConversationView.h"
#include "chat/window/conversation/QuestionView.h"
#include "chat/window/conversation/StreamingAnswer.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "storage/UnfinishedTexts.h"
#include "support/Await.h"
#include "support/FullDisk.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"
#include "support/UseModel.h"
#include "ui/controls/SearchField.h"
#include "ui/labels/StoreNotice.h"
#include "ui/markdown/StreamingText.h"

#include <QAccessible>
#include <QClipboard>
#include <QDir>
#include <QDropEvent>
#include <QKeyEvent>
#include <QListView>
#include <QMenu>
#include <QMimeData>
#include <QScopeGuard>
#include <QScrollBar>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using Panel = UnfinishedTexts::Panel;

namespace {

class ChatWindowControllerTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        // Installed once for the whole suite, so text copied in one test is still there in the
        // next.
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
    }

    void SetUp() override
    {
        // The server lists the model with a tag while the setting below names it without one.
        // SwitchesToTheSelectedModel relies on this difference.
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2:latest"}, {"name": "qwen3"}]})");
        Settings::shared().ollamaModel.set(u"llama3.2"_s);
        useModel(model);
        window.showWindow();
        turnEventLoop();
    }

    // A new window takes over the stored draft, so text left in the input by one test would appear
    // in the next.
    void TearDown() override { UnfinishedTexts::shared().removeAll(); }

    static QByteArray piece(const QString& text, bool isLast = false)
    {
        // The answer is a stream of JSON objects, one per line, so the line break is part of the
        // format.
        return Json::compact(QJsonObject{{u"response"_s, text}, {u"done"_s, isLast}}) + '\n';
    }

    /// The number of visible widgets of this type.
    template <typename View> qsizetype count() const
    {
        // A view that the layout has squeezed to nothing still counts as visible in Qt, so the
        // height is checked too.
        return std::ranges::count_if(window.findChildren<View*>(),
                                     [](const View* view) { return view->isVisible() && view->height() > 0; });
    }

    static void pressKey(QWidget* widget, int key)
    {
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
        QApplication::sendEvent(widget, &event);
    }

    void ask(const QString& question)
    {
        auto* const input = window.findChild<ChatInputView*>();
        // Replaces the text in the input, including a draft, but leaves attached files alone.
        input->setPlainText(question);
        pressKey(input, Qt::Key_Return);
    }

    /// Clicks the last button with this name or text.
    void click(const QString& name)
    {
        QAbstractButton* found = nullptr;
        for (auto* button : window.findChildren<QAbstractButton*>()) {
            if (button->accessibleName() == name || button->text() == name)
                found = button;
        }
        // A failed assertion here only leaves this method. The calling test goes on without the
        // click.
        ASSERT_TRUE(found) << name.toStdString();
        found->click();
    }

    /// Those of `names` that a screen reader finds in this widget, in the order in which it reads them.
    static QStringList accessibleNames(QObject* widget, const QStringList& names)
    {
        QStringList found;
        QAccessibleInterface* const view = QAccessible::queryAccessibleInterface(widget);
        // The widget comes before its children, and a name that occurs twice is added twice, so a
        // comparison with the expected list also finds duplicates.
        if (const QString name = view->text(QAccessible::Name); names.contains(name))
            found.append(name);
        for (int i = 0; i < view->childCount(); ++i)
            found += accessibleNames(view->child(i)->object(), names);
        return found;
    }

    static inline ScriptedPasteboard* pasteboard;

    // The order matters: the keychain is built from the secrets, the history from the folder and
    // the keychain, and the window from the chat and the history. Destruction runs the other way,
    // so the window goes first and the server last.
    HttpServer model;
    QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    ChatHistoryStore history{folder.path(), keychain};
    ChatController chat{history};
    ChatWindowController window{chat, history};
};

} // namespace

TEST_F(ChatWindowControllerTest, AddsAnswersToTheirOwnChat)
{
    // Without finish() the answer stays open, so the chat can be left in the middle of it.
    HttpServer::Answer& answer = model.on("/api/generate").send(piece(u"One "_s));
    ask(u"First question"_s);
    ASSERT_TRUE(waitUntil(
        [&] { return count<StreamingAnswer>() == 1 && window.findChild<StreamingText*>()->text() == u"One "; }));

    click(u"New Chat"_s);
    EXPECT_EQ(count<QuestionView>(), 0);
    EXPECT_EQ(count<StreamingAnswer>(), 0);
    // The rest arrives while the new, empty chat is shown. It must reach the stored chat, which
    // then has two messages, and must not appear in the window.
    answer.send(piece(u"two"_s, true)).finish();
    auto* const list = window.findChild<QListView*>();
    ASSERT_TRUE(waitUntil([&] { return history.records().value(0).messages.size() == 2; }));
    EXPECT_EQ(count<AnswerView>(), 0);

    // Row 0 is the heading with the day, so the first chat is in row 1.
    Q_EMIT list->clicked(list->model()->index(1, 0));
    ASSERT_TRUE(waitUntil([&] { return count<QuestionView>() == 1; }));
    click(u"Copy"_s);
    EXPECT_EQ(await(pasteboard->text()), u"One two"_s);

    // Asking again adds a second question and answer below the first ones, so two of each are
    // expected.
    click(u"Ask Again"_s);
    ASSERT_TRUE(waitUntil([&] { return count<QuestionView>() == 2; }));
    ASSERT_TRUE(waitUntil([&] { return count<AnswerView>() == 2; }));

    // Deleting asks first. Cancel must leave the chat and its views as they are.
    pressKey(list, Qt::Key_Delete);
    press(u"Cancel"_s);
    turnEventLoop();
    ASSERT_TRUE(waitUntil([&] { return count<QuestionView>() == 2; }));
    pressKey(list, Qt::Key_Delete);
    press(u"Delete"_s);
    // The day's heading has to go together with its last chat, or one row would remain.
    ASSERT_TRUE(waitUntil([&] { return list->model()->rowCount() == 0; }));
    EXPECT_EQ(count<QuestionView>(), 0);
}

TEST_F(ChatWindowControllerTest, FocusesTheInputAfterButtonClicks)
{
    // The answer stays unfinished, as an answer in progress is needed for the button that stops
    // it.
    model.on("/api/generate").send(piece(u"Once "_s));
    const auto press = [&](const QString& name) {
        const QList<QPushButton*> buttons = window.findChildren<QPushButton*>();
        QPushButton* const button = *std::ranges::find(buttons, name, &QWidget::accessibleName);
        // A click from code doesn't move the focus. Without this line the input would keep it all
        // the time and the checks would prove nothing.
        button->setFocus();
        button->click();
    };
    auto* const input = window.findChild<ChatInputView*>();
    input->setPlainText(u"A story?"_s);
    press(u"Send"_s);
    EXPECT_EQ(window.focusWidget(), input);
    ASSERT_TRUE(waitUntil([&] { return !chat.pendingAnswer().isEmpty(); }));
    press(u"Stop Answering"_s);
    EXPECT_EQ(window.focusWidget(), input);
}

TEST_F(ChatWindowControllerTest, RedirectsTypingToTheInput)
{
    showChat(chat, history, u"Question"_s, u"Answer"_s);
    auto* const input = window.findChild<ChatInputView*>();
    input->setPlainText(u"Dr"_s);
    // Setting the text leaves the cursor at the start, where the letter would give "aDr" instead
    // of "Dra".
    input->moveCursor(QTextCursor::End);
    auto* const text = window.findChild<AnswerView*>()->findChild<DocumentView*>();
    text->setFocus();
    // Shift alone produces no text, so it must not take the focus away from a text that someone
    // may be selecting.
    pressKey(text, Qt::Key_Shift);
    EXPECT_EQ(window.focusWidget(), text);
    QKeyEvent letter(QEvent::KeyPress, Qt::Key_A, Qt::NoModifier, u"a"_s);
    QApplication::sendEvent(text, &letter);
    EXPECT_EQ(input->toPlainText(), u"Dra"_s);
    EXPECT_EQ(window.focusWidget(), input);

    text->setFocus();
    EXPECT_TRUE(text->testAttribute(Qt::WA_InputMethodEnabled))
        << "accents and Chinese characters need an input method";
    // Composed characters arrive as input method events instead of key presses and need their own
    // redirection.
    QInputMethodEvent composed;
    composed.setCommitString(u"é"_s);
    QApplication::sendEvent(text, &composed);
    EXPECT_EQ(input->toPlainText(), u"Draé"_s);
    // Gives a focus change that was put off until the event loop runs the chance to happen.
    QCoreApplication::processEvents();
    EXPECT_EQ(window.focusWidget(), input);
}

TEST_F(ChatWindowControllerTest, AllowsTypingDuringAnAnswer)
{
    model.on("/api/generate"); // and never answers
    ask(u"Question"_s);
    auto* const input = window.findChild<ChatInputView*>();
    QKeyEvent letter(QEvent::KeyPress, Qt::Key_A, Qt::NoModifier, u"A"_s);
    QApplication::sendEvent(input, &letter);
    // Exactly "A" also shows that sending has emptied the input.
    EXPECT_EQ(input->toPlainText(), u"A"_s);
}

TEST_F(ChatWindowControllerTest, ShowsTheErrorBelowInterruptedAnswers)
{
    model.on("/api/generate").send(piece(u"Half an"_s)).breakOff();
    ask(u"Question"_s);
    ASSERT_TRUE(waitUntil([&] { return !chat.isBusy(); }));
    // One of the two views is the half answer, which is kept, and the other is the error.
    ASSERT_TRUE(waitUntil([&] { return count<StreamingAnswer>() == 0 && count<AnswerView>() == 2; }));
}

TEST_F(ChatWindowControllerTest, AttachesUpToFiveDroppedFiles)
{
    QList<QUrl> files;
    // Two files more than allowed: 0 to 4 are attached, and the alert has to name 5 and 6.
    for (int i = 0; i < 7; ++i) {
        files.append(QUrl::fromLocalFile(folder.filePath(u"%1.txt"_s.arg(i))));
        writeFile(files.last().toLocalFile(), "content " + QByteArray::number(i));
    }
    QMimeData data;
    data.setUrls(files);
    auto* const side = window.findChild<ChatDropTargetView*>();
    // A drop begins with the enter event, which the view must accept. Both events point to the
    // same data, so it has to outlive them.
    QDragEnterEvent enter({}, Qt::CopyAction, &data, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(side, &enter);
    EXPECT_TRUE(enter.isAccepted());
    QDropEvent drop({}, Qt::CopyAction, &data, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(side, &drop);
    ASSERT_TRUE(waitUntil([&] { return count<AttachmentTag>() == 5 && shownAlert(); }));
    EXPECT_TRUE(shownText().contains(u"“5.txt”"_s) && shownText().contains(u"“6.txt”"_s));
    press(u"OK"_s);

    model.answer("/api/generate", piece(u"Yes"_s, true));
    // The question is entered again in each round, until the files have been read and it is really
    // sent.
    ASSERT_TRUE(waitUntil([&] {
        ask(u"Question"_s); // does nothing while files are being read
        return chat.isBusy();
    }));
    ASSERT_TRUE(waitUntil([&] { return !chat.isBusy(); }));
    // The window also asks the server for its list of models, so the first request needn't be the
    // question.
    const auto isQuestion = [](const auto& request) { return request.path == "/api/generate"; };
    const QByteArray body = std::ranges::find_if(model.requests(), isQuestion)->body;
    EXPECT_TRUE(body.contains("content 0") && body.contains("content 4") && !body.contains("content 5"));
    EXPECT_EQ(window.findChild<QuestionView*>()->findChildren<AttachmentTag*>().size(), 5);
}

TEST_F(ChatWindowControllerTest, AttachesPastedFilesButNotPictures)
{
    auto* const input = window.findChild<ChatInputView*>();
    const auto paste = [&](const auto& fill) {
        // The clipboard takes ownership of this object, so it is neither deleted here nor kept on
        // the stack.
        auto* const copied = new QMimeData;
        fill(*copied);
        QGuiApplication::clipboard()->setMimeData(copied);
        input->paste();
    };
    const QImage picture(2, 2, QImage::Format_RGB32);
    writeFile(folder.filePath(u"letter.txt"_s), "Dear Ann");
    paste([&](QMimeData& file) { file.setUrls({QUrl::fromLocalFile(folder.filePath(u"letter.txt"_s))}); });
    EXPECT_EQ(count<AttachmentTag>(), 1);
    // Copied table cells come as text and as a picture of them. The text must win, without an
    // alert.
    paste([&](QMimeData& cells) {
        cells.setText(u"1\t2"_s);
        cells.setImageData(picture);
    });
    EXPECT_EQ(input->toPlainText(), u"1\t2"_s);
    // A picture without text can't be pasted. It has no file name, so the alert calls it
    // "Picture".
    paste([&](QMimeData& image) { image.setImageData(picture); });
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(shownText().contains(u"“Picture” isn't a text or PDF file."_s));
    press(u"OK"_s);
}

TEST_F(ChatWindowControllerTest, AttachesFilesWithTheSameName)
{
    auto* const composer = window.findChild<Composer*>();
    for (const QString& version : {u"old"_s, u"new"_s}) {
        QDir(folder.path()).mkdir(version);
        writeFile(folder.filePath(version + u"/report.txt"_s), version.toUtf8());
    }
    composer->attach({folder.filePath(u"old/report.txt"_s), folder.filePath(u"new/report.txt"_s)});
    // The file changes after it was attached. Attaching the same path again must bring in the new
    // content, so "newest" is expected below.
    writeFile(folder.filePath(u"new/report.txt"_s), "newest");
    composer->attach({folder.filePath(u"new/report.txt"_s)});
    model.answer("/api/generate", piece(u"Yes"_s, true));
    ASSERT_TRUE(waitUntil([&] {
        ask(u"What has changed?"_s);
        return chat.isBusy();
    }));
    const QString asked = ChatPrompt::textForModel(chat.conversation().messages.first());
    // The first file keeps its plain name. The second would look the same to the model, so its
    // folder is put in front.
    EXPECT_TRUE(asked.contains(u"### File: report.txt\nold\n\n### File: new/report.txt\nnewest\n"_s))
        << asked.toStdString();
}

TEST_F(ChatWindowControllerTest, KeepsWhatYouTypeUntilItIsSent)
{
    auto* const input = window.findChild<ChatInputView*>();
    const QString path = folder.filePath(u"letter.txt"_s);
    writeFile(path, "Dear Ann");
    window.findChild<Composer*>()->attach({path});
    // The content must be in the stored draft before the file is deleted below. From then on the
    // draft is the only place it can come from.
    ASSERT_TRUE(waitUntil([] { return !UnfinishedTexts::shared().draftWithFiles(Panel::chat).files.isEmpty(); }));
    input->setPlainText(u"What's wrong?"_s);
    QFile::remove(path);
    // Neither opening a stored chat nor starting a new one may touch the unsent text.
    showChat(chat, history, u"Stored"_s, u"Answer"_s);
    chat.showNewChat();
    EXPECT_EQ(input->toPlainText(), u"What's wrong?"_s);

    // A second chat and window stand for the next launch: they get the text and the file from the
    // stored draft alone.
    ChatController nextChat(history);
    ChatWindowController next(nextChat, history);
    EXPECT_EQ(next.findChild<ChatInputView*>()->toPlainText(), u"What's wrong?"_s);
    EXPECT_EQ(next.findChildren<AttachmentTag*>().size(), 1);

    model.on("/api/generate"); // and never answers
    ask(input->toPlainText());
    EXPECT_EQ(chat.conversation().messages.last().attachments.value(0).content, u"Dear Ann"_s);
    // Sending must also clear the stored draft, or the question would come back at the next
    // launch.
    EXPECT_TRUE(UnfinishedTexts::shared().draftWithFiles(Panel::chat).isEmpty());
}

TEST_F(ChatWindowControllerTest, ShowsAllChatsAfterASearch)
{
    showChat(chat, history, u"Bread"_s, u"Flour"_s);
    showChat(chat, history, u"Soup"_s, u"Leeks"_s);
    const auto* const list = window.findChild<QListView*>()->model();
    // The number is read instead of written down, because the list also has rows for headings.
    const int rows = list->rowCount();
    window.findChild<SearchField*>()->setText(u"soup"_s);
    EXPECT_LT(list->rowCount(), rows);
    // Closing and showing the window must drop the search, so that no chat seems to be lost.
    window.close();
    window.showWindow();
    EXPECT_EQ(list->rowCount(), rows);
}

TEST_F(ChatWindowControllerTest, NoticesTheNextDay)
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    // At 09:20 UTC, travel(12 * 60) gives 720 - 560 = 160 minutes ahead and the zone "XXX-2:40",
    // where it is 12:00. The sign looks reversed because TZ counts zones east of Greenwich as
    // negative.
    const auto travel = [now](int localMinutes) { // to a time zone where it's that late on this UTC day
        const int ahead = localMinutes - now.time().msecsSinceStartOfDay() / 60'000;
        qputenv("TZ",
                QString::asprintf("XXX%c%d:%02d", ahead < 0 ? '+' : '-', abs(ahead) / 60, abs(ahead) % 60).toLatin1());
    };
    // Restores the time zone even if an assertion ends the test early, as the variable applies to
    // the whole process.
    const auto goHome = qScopeGuard([] { qunsetenv("TZ"); });
    travel(12 * 60);
    // The window was first shown in the machine's own time zone, so it is opened again in the new
    // one.
    window.close();
    window.showWindow();
    // One hour before local noon, which is why the window should show 11:00.
    const QDateTime earlier = now.addSecs(-3600);
    const ChatConversation conversation{
        .updatedAt = earlier,
        .messages = {{.role = ChatMessage::Role::user, .content = u"Bread"_s, .timestamp = earlier},
                     {.role = ChatMessage::Role::assistant, .content = u"Flour"_s, .timestamp = earlier}}};
    history.save(conversation);
    chat.loadConversation(conversation.id);
    const auto* const list = window.findChild<QListView*>()->model();
    EXPECT_EQ(list->index(0, 0).data().toString(), u"Today"_s);
    ASSERT_TRUE(waitUntil([&] { return count<AnswerView>() == 1; }));
    EXPECT_TRUE(shows(window, u"11:00"_s));

    // Now it is 00:30 on the next local day, although no time has passed. At 09:20 UTC the zone
    // becomes "XXX-15:10".
    travel(24 * 60 + 30);
    // The window's own timers would fire much later. With an interval of 0 those that are running
    // fire at once.
    for (auto* timer : window.findChildren<QTimer*>(Qt::FindDirectChildrenOnly))
        timer->setInterval(0);
    EXPECT_TRUE(waitUntil([&] { return list->index(0, 0).data().toString() == u"Yesterday"_s; }));
    EXPECT_FALSE(shows(window, u"11:00"_s));
}

TEST_F(ChatWindowControllerTest, PreservesTheScrollPositionWhileLoading)
{
    ChatConversation conversation;
    // The roles alternate, so half of the 400 messages are answers.
    for (int i = 0; i < 400; ++i)
        conversation.messages.append({.role = ChatMessage::Role(i % 2), .content = u"Some words.\n\n"_s.repeated(20)});
    history.save(conversation);
    chat.loadConversation(conversation.id);
    QScrollBar* const bar = window.findChild<ConversationView*>()->verticalScrollBar();
    // A chat opens at its end, and stays there while the first views get their heights.
    ASSERT_TRUE(waitUntil([&] { return bar->maximum() > 0 && bar->value() == bar->maximum(); }));
    // Only the views near the end exist at first. Creating all 200 answers at once would keep the
    // window from appearing.
    EXPECT_LT(count<AnswerView>(), 10);

    auto* const read = window.findChildren<AnswerView*>().last();
    auto* const input = window.findChild<ChatInputView*>();
    const int end = bar->value();
    // The focus stays in the input, which has to pass the page keys on to the conversation.
    pressKey(input, Qt::Key_PageUp);
    EXPECT_LT(bar->value(), end);
    pressKey(input, Qt::Key_PageDown);
    EXPECT_EQ(bar->value(), bar->maximum());

    const int length = bar->maximum();
    // Near the top, earlier messages are added above the visible ones. The scroll bar's range
    // grows, but the text being read must stay at the same height in the window.
    bar->setValue(10);
    const int place = read->mapTo(&window, QPoint()).y();
    ASSERT_TRUE(waitUntil([&] { return bar->maximum() > length && read->mapTo(&window, QPoint()).y() == place; }));
}

TEST_F(ChatWindowControllerTest, ShowsTheQuestionAboveLongResults)
{
    const QString lines = u"Some words.\n\n"_s.repeated(40);
    const QList<ChatMessage> before{{.role = ChatMessage::Role::user, .content = u"First"_s},
                                    {.role = ChatMessage::Role::outcome, .content = lines},
                                    {.role = ChatMessage::Role::user, .content = u"Second"_s}};
    const ChatMessage outcome{.role = ChatMessage::Role::outcome, .content = lines};
    // A view of its own with a fixed size makes sure that 40 paragraphs don't fit, whatever the
    // size of the fixture's window.
    ConversationView view;
    view.resize(600, 300);
    view.show();
    const auto beginsAtQuestion = [&] {
        turnEventLoop();
        const int top = view.findChildren<QuestionView*>().last()->mapTo(view.viewport(), QPoint()).y();
        // The question must be within the top 50 pixels. The scroll value rules out a view that
        // has never left the beginning.
        return top >= 0 && top < 50 && view.verticalScrollBar()->value() > 0;
    };
    view.setMessages(before);
    view.addMessage(outcome);
    EXPECT_TRUE(waitUntil(beginsAtQuestion)) << "when the result arrives";
    view.setMessages(before + QList{outcome});
    EXPECT_TRUE(waitUntil(beginsAtQuestion)) << "when the chat is opened again";
}

TEST_F(ChatWindowControllerTest, OpensChatsOfAnyLength)
{
    // Goes from 2 to 12 messages. Some views are created at once and others later, and a mistake
    // where the two meet would lose or repeat an answer at certain lengths.
    for (int exchanges = 1; exchanges <= 6; ++exchanges) {
        ChatConversation conversation;
        for (int i = 0; i < 2 * exchanges; ++i)
            conversation.messages.append({.role = ChatMessage::Role(i % 2), .content = u"Some words."_s});
        history.save(conversation);
        chat.loadConversation(conversation.id);
        turnEventLoop(); // the event loop creates the views of earlier messages
        EXPECT_TRUE(waitUntil([&] { return count<AnswerView>() == exchanges; }));
    }
}

TEST_F(ChatWindowControllerTest, SwitchesToTheSelectedModel)
{
    QMenu* const menu = window.findChild<ModelPicker*>()->menu();
    const auto find = [&](const QString& text) -> QAction* {
        // Lets the menu update its actions without opening it. Actions are looked up anew each
        // time, as an update may replace them.
        Q_EMIT menu->aboutToShow();
        for (QAction* action : menu->actions()) {
            if (action->text() == text)
                return action;
        }
        return nullptr;
    };
    // The names come from the server, so the first lookups may find nothing.
    ASSERT_TRUE(waitUntil([&] { return find(u"qwen3"_s); }));
    EXPECT_TRUE(find(u"llama3.2:latest"_s)->isChecked()); // it was chosen as "llama3.2"
    find(u"qwen3"_s)->trigger();
    EXPECT_TRUE(find(u"qwen3"_s)->isChecked());
    EXPECT_EQ(window.windowTitle(), u"Quorin Chat (qwen3)"_s);
}

TEST_F(ChatWindowControllerTest, ShowsTheCurrentModel)
{
    const auto names = [&](const QString& model) {
        return waitUntil([&] {
            return window.windowTitle() == u"Quorin Chat (%1)"_s.arg(model) &&
                   window.findChild<ModelPicker*>()->text() == model;
        });
    };
    // This provider has no key here, so there is no model to name.
    Settings::shared().aiProvider.set(int(AIProvider::openAI));
    EXPECT_TRUE(names(u"No Model"_s));
    // The provider in the settings is still the other one, but the window names the one that has a
    // key.
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::groq));
    EXPECT_TRUE(names(u"Groq"_s));
    // The key is in the shared settings and would change which model later tests find.
    await(Settings::shared().setApiKey({}, AIProvider::groq));
}

TEST_F(ChatWindowControllerTest, ReturnsDeclinedQuestionsForEditing)
{
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::groq));
    Settings::shared().aiProvider.set(int(AIProvider::groq));
    // The service follows the settings with a delay. A question asked too early would go to the
    // previous one.
    ASSERT_TRUE(waitUntil([] { return CurrentAIService::shared().get()->provider() == AIProvider::groq; }));
    showChat(chat, history, u"Earlier"_s, u"Answer"_s);
    chat.showFollowUpStatus(u"The mail was sent."_s);
    // Text that looks like a password makes the chat ask before it sends the question to an online
    // service.
    const QString question = u"What is wrong with DB_PASSWORD="_s + u"tr0ub4dor"_s;
    chat.handleFollowUp(question, {{u"a.txt"_s, u"Some words."_s}});
    // The question is already in the conversation while the alert waits, next to the earlier one.
    ASSERT_TRUE(waitUntil([&] { return shownAlert() && count<QuestionView>() == 2; }));
    press(u"Don't Send"_s);
    EXPECT_TRUE(waitUntil([&] { return count<QuestionView>() == 1 && count<StreamingAnswer>() == 0; }));
    // The earlier answer and the status about the mail remain. Only the declined question is taken
    // back, and its text and file return to the input.
    EXPECT_EQ(count<AnswerView>(), 2);
    EXPECT_EQ(window.findChild<ChatInputView*>()->toPlainText(), question);
    EXPECT_EQ(count<AttachmentTag>(), 1);
    await(Settings::shared().setApiKey({}, AIProvider::groq));
}

TEST_F(ChatWindowControllerTest, ShowsAnActionsStatusUntilItsResultArrives)
{
    using enum ChatMessage::Role;
    auto* const view = window.findChild<ConversationView*>();
    showChat(chat, history, u"Book a call"_s, u"Creating event..."_s);
    // The status isn't the last message here, so the view has to find it again further up when the
    // result arrives.
    view->setMessages({{.role = user, .content = u"Book a call"_s},
                       {.role = assistant, .content = u"Creating event..."_s, .isStatus = true},
                       {.role = user, .content = u"The sky?"_s},
                       {.role = assistant, .content = u"Blue"_s}});
    EXPECT_EQ(count<AnswerView>(), 2);
    view->addMessage({.role = assistant, .content = u"Anything else?"_s});
    EXPECT_TRUE(waitUntil([&] { return count<AnswerView>() == 3; }));
    view->addMessage({.role = outcome, .content = u"Created: Call"_s});
    turnEventLoop();
    // The result is added and the status removed, so the number stays at three.
    EXPECT_EQ(count<AnswerView>(), 3);
}

TEST_F(ChatWindowControllerTest, OpensTheSetupOnlyOnRequest)
{
    QStringList requests;
    QObject::connect(&chat, &ChatController::setupRequested, [&](const QString& request) { requests << request; });
    // This reply is a marker for the chat rather than text for the user. The chat answers it with
    // an offer to set up email and calendar.
    model.answer("/api/generate", piece(u"QUORIN_ORDER"_s, true));
    ask(u"Nudge me in an hour"_s);
    ASSERT_TRUE(waitUntil([&] { return !chat.isBusy() && count<AnswerView>() == 1; }));
    EXPECT_TRUE(requests.isEmpty());
    click(u"Set Up Email and Calendar"_s);
    // The original question is passed on, so that it needn't be typed again after the setup.
    EXPECT_EQ(requests, QStringList{u"Nudge me in an hour"_s});
}

TEST_F(ChatWindowControllerTest, WarnsAboutUnsavedChats)
{
    EXPECT_EQ(count<StoreNotice>(), 0);
    {
        // Saving fails only as long as this object exists. After the block there is room again and
        // the second try succeeds.
        const FullDisk disk;
        showChat(chat, history, u"Question"_s, u"Answer"_s);
    }
    EXPECT_TRUE(window.findChild<StoreNotice*>()->isVisible());
    click(u"Try Again"_s);
    EXPECT_EQ(count<StoreNotice>(), 0);
}

TEST_F(ChatWindowControllerTest, RestoresItsSizeAndState)
{
    window.resize(780, 500); // must fit on the screen
    // The second window is built while the first is still open, so the size must be stored on
    // resizing and not only on closing.
    const ChatWindowController next(chat, history);
    EXPECT_EQ(next.size(), QSize(780, 500));

    // A window that was maximized before it was minimized must come back maximized, not in its
    // normal size.
    window.showMaximized();
    window.showMinimized();
    window.showWindow();
    EXPECT_FALSE(window.isMinimized());
    EXPECT_TRUE(window.isMaximized());
}

TEST_F(ChatWindowControllerTest, PreservesDraftsWhenABriefingArrives)
{
    auto* const input = window.findChild<ChatInputView*>();
    showChat(chat, history, u"Stored"_s, u"Answer"_s);
    input->setPlainText(u"Draft"_s);
    // The first briefing opens a chat of its own instead of joining the stored one, and the second
    // is added to it.
    await(chat.showUnsolicited(u"First"_s, u"Agenda"_s, {}));
    await(chat.showUnsolicited(u"Second"_s, u"Agenda"_s, {}));
    EXPECT_TRUE(waitUntil([&] { return count<QuestionView>() == 2; }));
    EXPECT_EQ(chat.conversation().messages.first().content, u"First"_s);
    EXPECT_EQ(input->toPlainText(), u"Draft"_s);
    // Only the earlier chat is in the history: a chat that consists of briefings alone isn't
    // saved.
    ASSERT_TRUE(waitUntil([&] { return history.records().size() == 1; }));
}

TEST_F(ChatWindowControllerTest, ShowsBriefingsAfterTheAnswer)
{
    HttpServer::Answer& answer = model.on("/api/generate").send(piece(u"Bl"_s));
    ask(u"The sky?"_s);
    // The briefing arrives in the middle of the answer and is awaited only after the answer has
    // ended. Awaiting it here would block the test, as the rest of the answer is sent below.
    Task<> shown = chat.showUnsolicited(u"Meeting"_s, u"Agenda"_s, {});
    ASSERT_TRUE(waitUntil([&] { return !chat.pendingAnswer().isEmpty(); }));
    answer.send(piece(u"ue"_s, true)).finish();
    await(std::move(shown));

    QStringList contents;
    for (const ChatMessage& message : chat.conversation().messages)
        contents << message.content;
    // The briefing must come after the complete answer, not between its pieces.
    EXPECT_EQ(contents.join(u'|'), u"The sky?|Blue|Meeting|Agenda"_s);
    EXPECT_TRUE(waitUntil([&] { return count<AnswerView>() == 2 && count<StreamingAnswer>() == 0; }));
    // The chat has four messages now, but only the question and its answer are stored.
    EXPECT_EQ(history.records().value(0).messages.size(), 2);

    // The conversation is still saved, but without that message.
    model.on("/api/generate").send(piece(u"Green"_s, true)).finish();
    chat.handleFollowUp(u"The grass?"_s);
    ASSERT_TRUE(waitUntil([&] { return !chat.isBusy(); }));
    contents.clear();
    for (const ChatMessage& message : history.records().value(0).messages)
        contents << message.content;
    EXPECT_EQ(contents.join(u'|'), u"The sky?|Blue|The grass?|Green"_s);

    await(chat.showUnsolicited(u"Next meeting"_s, u"Agenda"_s, {}));
    // Three pairs and this briefing make eight messages: it joins the open chat instead of
    // starting another.
    EXPECT_EQ(chat.conversation().messages.size(), 8);
}

TEST_F(ChatWindowControllerTest, ExposesMessagesInReadingOrder)
{
    ChatConversation conversation;
    for (const QString& text : {u"One"_s, u"Two"_s, u"Three"_s, u"Four"_s})
        conversation.messages.append({.role = ChatMessage::Role(conversation.messages.size() % 2), .content = text});
    history.save(conversation);
    chat.loadConversation(conversation.id);
    // Left unfinished, so that the last text is in a streaming answer, which has to be found in
    // order as well.
    model.on("/api/generate").send(piece(u"Six"_s));
    chat.handleFollowUp(u"Five"_s);

    const QStringList all{u"One"_s, u"Two"_s, u"Three"_s, u"Four"_s, u"Five"_s, u"Six"_s};
    // The views of earlier messages may be created after those of later ones, so the order of
    // creation isn't the reading order.
    EXPECT_TRUE(waitUntil([&] { return accessibleNames(window.findChild<ConversationView*>(), all) == all; }));

    // The Tab key uses the same order.
    QAccessible::setActive(true);
    // Accessibility is on for the whole process and is turned off again however the test ends.
    const auto quiet = qScopeGuard([] { QAccessible::setActive(false); });
    QList<int> places;
    QStringList texts;
    // The focus chain is a ring, so the loop ends when it is back at the window.
    for (QWidget* view = window.nextInFocusChain(); view != &window; view = view->nextInFocusChain()) {
        if (view->accessibleName() == u"Ask Again")
            places.append(view->mapTo(&window, QPoint()).y());
        if (all.contains(view->accessibleName()) && view->focusPolicy() & Qt::TabFocus)
            texts.append(view->accessibleName());
    }
    // One button for each of the three exchanges, and further along the chain means further down
    // in the window.
    EXPECT_EQ(places.size(), 3);
    EXPECT_TRUE(std::ranges::is_sorted(places));
    EXPECT_EQ(texts, all);
}
