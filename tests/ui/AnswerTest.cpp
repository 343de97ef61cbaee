/*
 * Runs questions through answer() and checks which answer comes back, which window is in front
 * afterwards, and which input counts. A typical test opens a Question, keeps its pending task,
 * sets workspace->frontmost in place of a window manager, ends the question and then awaits the
 * task. The scripted services are shared by the whole suite, so SetUp() puts the focus, the shown
 * windows and the typing time back before each test. Whether the user is present is shared as
 * well, so a test that sends the user away has to bring them back.
 */
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedPointerWatcher.h"
#include "support/ScriptedSessionLock.h"
#include "support/ScriptedWorkspace.h"
#include "ui/windows/Attention.h"
#include "ui/windows/FloatingPanel.h"
#include "ui/windows/QuestionWindow.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPointer>
#include <QPushButton>
#include <QScreen>
#include <QThread>
#include <QWindow>

namespace {

// Tests finish it with 1 or 2, so a result of 0 means that the safe answer was used. finish() is
// made public here to let a test answer without a real button.
class Question : public QuestionWindow<int>
{
public:
    static constexpr int safeAnswer = 0;

    explicit Question(QWidget* parent = nullptr) : QuestionWindow(safeAnswer, parent) {}
    using QuestionWindow::finish;
};

// Activating a window succeeds at once and is recorded in frontmost, so tests can read there which
// window was given the focus.
struct FollowingWorkspace : ScriptedWorkspace
{
    Task<bool> activate(Application application) override
    {
        frontmost = application;
        co_return true;
    }
};

struct AnswerTest : testing::Test
{
    // Runs once, before the first test. The pointers are kept only for the services that tests
    // change or read later.
    static void SetUpTestSuite()
    {
        workspace = install<Workspace, FollowingWorkspace>();
        install<PointerWatcher, ScriptedPointerWatcher>();
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
        lock = install<SessionLock, ScriptedSessionLock>();
    }

    // The user starts in the editor, which is the only window, and has typed nothing yet. One test
    // also calls this itself, between its cases.
    void SetUp() override
    {
        workspace->frontmost = editor;
        workspace->shown = {editor};
        keys->lastTypedTime = {};
    }

    static inline const Application editor{.window = 7000};
    static inline FollowingWorkspace* workspace;
    static inline ScriptedKeyWatcher* keys;
    static inline ScriptedSessionLock* lock;
};

/// Notes whether a question blocks a window.
struct Access : QObject
{
    // Follows the latest event. A window that was blocked before the filter was installed would
    // still count as free, so create this object before the question opens.
    bool isBlocked = false;

    explicit Access(QWidget& window)
    {
        window.winId(); // creates the window handle
        window.windowHandle()->installEventFilter(this);
    }
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() == QEvent::WindowBlocked || event->type() == QEvent::WindowUnblocked)
            isBlocked = event->type() == QEvent::WindowBlocked;
        // The window still gets the event.
        return false;
    }
};

// Both pointers become null when their widgets are destroyed, whoever does it, so a case can
// delete either one and the test can still check them. The parent has to be declared first,
// because the window is created as its child and is deleted with it.
struct Scene
{
    QPointer<QWidget> parent = new QWidget;
    QPointer<Question> window = new Question(parent);
    std::stop_source stop;
};

} // namespace

TEST_F(AnswerTest, ReturnsExactlyOneAnswerWhenClosed)
{
    const struct
    {
        const char* name;
        void (*end)(Scene&);
        // Cases that leave this out expect the safe answer. Only the button gives another one.
        int answer = Question::safeAnswer;
    } cases[] = {
        {"a button", [](Scene& scene) { scene.window->finish(1); }, 1},
        {"the close button", [](Scene& scene) { scene.window->close(); }},
        {"Escape",
         [](Scene& scene) {
             QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
             QApplication::sendEvent(scene.window, &escape);
         }},
        {"hidden", [](Scene& scene) { scene.window->hide(); }},
        {"destroyed", [](Scene& scene) { delete scene.window; }},
        {"its parent destroyed", [](Scene& scene) { delete scene.parent; }},
        {"stopped", [](Scene& scene) { scene.stop.request_stop(); }},
        {"out of time", [](Scene& scene) { QTimer::singleShot(1ms, scene.window, &QDialog::reject); }},
        {"user away", [](Scene&) { setUserPresent(false); }},
    };
    for (const auto& [name, end, expected] : cases) {
        SCOPED_TRACE(name);
        Scene scene;
        scene.parent->show();
        Task<int> task = answer(scene.window, scene.stop.get_token());
        ASSERT_TRUE(scene.window->isVisible());

        end(scene);
        // An answer that arrives after the window has closed must not replace the first: the
        // button's case still has to return 1, not 2. In the timeout case, the window is still
        // visible here, because its timer can only fire during the await below.
        if (scene.window && !scene.window->isVisible())
            scene.window->finish(2); // as if a click had arrived late

        EXPECT_EQ(await(std::move(task)), expected);
        // Carries out any pending deleteLater() now, so that the next line can tell whether the
        // question was really disposed of.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        EXPECT_FALSE(scene.window);
        // Null if the case has already deleted it, and then this does nothing.
        delete scene.parent;
        // Needed after the last case, or the questions of later tests wouldn't open.
        setUserPresent(true);
    }
}

TEST_F(AnswerTest, StaysHiddenIfCanceledOrTheUserIsAway)
{
    std::stop_source stopped;
    stopped.request_stop();
    const QPointer<Question> late = new Question;
    Task<int> lateTask = answer(late, stopped.get_token());
    // Checked before the await, at a point where a question is normally visible already, so it
    // would also notice a window that only appears briefly.
    EXPECT_FALSE(late->isVisible());
    EXPECT_EQ(await(std::move(lateTask)), Question::safeAnswer);

    setUserPresent(false);
    const QPointer<Question> unseen = new Question;
    Task<int> unseenTask = answer(unseen);
    EXPECT_FALSE(unseen->isVisible());
    EXPECT_EQ(await(std::move(unseenTask)), Question::safeAnswer);
    setUserPresent(true);
}

TEST_F(AnswerTest, ReturnsTheSafeAnswerIfClosedWhileLocked)
{
    // The question is closed while the screen is locked, but awaited only after it's unlocked. The
    // task has to remember the rejection in between, or it would wait for a window that nobody can
    // answer anymore.
    lock->isScreenLocked = true;
    const QPointer<Question> window = new Question;
    Task<int> task = answer(window);
    window->reject(); // as if it had timed out
    lock->isScreenLocked = false;
    EXPECT_EQ(await(std::move(task)), Question::safeAnswer);
}

TEST_F(AnswerTest, BlocksItsParentWithoutTakingFocus)
{
    QWidget parent;
    parent.show();
    // Has to watch before answer() is called, because it only learns of changes.
    const Access toParent(parent);
    auto* const late = new Question(&parent);
    const Access toLate(*late);
    late->setAttribute(Qt::WA_ShowWithoutActivating);
    Task<int> lateTask = answer(late);
    EXPECT_FALSE(late->isModal()) << "Qt would give the keyboard to a modal window";
    EXPECT_TRUE(toParent.isBlocked);
    EXPECT_FALSE(toLate.isBlocked);

    // Questions stack up: this one blocks the one before, which in turn blocks the parent.
    // Finishing it frees only the question directly below, and the parent is free once that one is
    // finished too.
    auto* const next = new Question(&parent);
    Task<int> nextTask = answer(next);
    EXPECT_TRUE(toLate.isBlocked) << "it's below the other question";
    next->finish(2);
    EXPECT_EQ(await(std::move(nextTask)), 2);
    EXPECT_FALSE(toLate.isBlocked);
    late->finish(1);
    EXPECT_EQ(await(std::move(lateTask)), 1);
    EXPECT_FALSE(toParent.isBlocked);
}

TEST_F(AnswerTest, IgnoresAccidentalKeystrokesAndClicks)
{
    // Stays above other windows, so it's listed first in most cases, but the focus must go to the
    // other window and not here.
    const Application call{.window = 6000};
    const Application other{.window = 7001};
    workspace->alwaysOnTop = call;
    // Where the user was before the question got the focus: in the editor, on the desktop's
    // background with only the question shown, or on a desktop without windows, where not even the
    // question is shown.
    enum class From { editor, background, otherDesktop };
    const struct
    {
        const char* name;
        From from;
        QList<Application> shown;        ///< the windows that are left when the question gets the keyboard focus
        // Presses continue until 600 ms have passed or the question closes. At 50 ms, that's up to
        // 12 presses in quick succession, which count as typing. At 400 ms, it's up to two, after
        // 400 and 800 ms. At 2500 ms, it's a single one, late enough to count even though no
        // window is left.
        std::chrono::milliseconds pause; ///< before each press of Enter, or 0 to click instead
        bool isAnswered;
        std::optional<Application> front; ///< the active window at the end; if it's empty, that's the question
    } cases[] = {
        {"the editor was closed", From::editor, {call, other}, 50ms, false, other},
        {"the last window was closed", From::editor, {}, 400ms, false, {}},
        {"no window is left, and the user has read the question", From::editor, {}, 2500ms, true, {}},
        {"the user pressed Alt+Tab", From::editor, {call, other, editor}, 400ms, true, editor},
        {"the focus followed the pointer during typing", From::editor, {call, other, editor}, 50ms, false, editor},
        {"the user had clicked the background", From::background, {call, other}, 400ms, true, other},
        {"the user is back from an empty desktop", From::otherDesktop, {call, other}, 50ms, false, other},
        {"the user clicked the question", From::editor, {call, other}, 0ms, true, other},
    };
    for (const auto& [name, from, shown, pause, isAnswered, front] : cases) {
        SCOPED_TRACE(name);
        // The case before has changed the focus and the list of windows.
        SetUp();
        auto* const question = new Question;
        // The question must not ask for the focus itself, since the cases are about getting it by
        // accident or by the user's choice.
        question->setAttribute(Qt::WA_ShowWithoutActivating);
        // Without a layout, the button stays in the top left corner, where the click at (5, 5)
        // hits it. Enter triggers it too, because push buttons in a dialog are default buttons
        // automatically.
        QObject::connect(new QPushButton(question), &QPushButton::clicked, question, [=] { question->finish(1); });
        Task<int> answered = answer(question);
        // Goes to the window handle instead of the widget, so that the event takes the same way
        // through Qt as real input.
        const auto send = [question](QEvent&& event) { QApplication::sendEvent(question->windowHandle(), &event); };
        const auto click = [&] {
            for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
                send(QMouseEvent(type, {5, 5}, {5, 5}, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier));
        };
        click();
        EXPECT_TRUE(question->isVisible()) << "the click was meant for the window below";

        QWidget otherWindow;
        otherWindow.show();
        const Application itself{.window = quint32(question->winId())};
        // An empty frontmost means that no window was active. The two cases differ only in whether
        // the question is among the shown windows.
        if (from != From::editor) {
            workspace->frontmost.reset();
            workspace->shown = from == From::background ? QList{itself} : QList<Application>();
        }
        // The question has been visible for a while when it gets the focus. The same click that
        // was ignored right after opening has to count after this.
        await(sleepFor(500ms));
        // Both are set before the activation, so that the question already finds the new state
        // when it learns that it's active.
        workspace->shown = shown;
        workspace->frontmost = itself;
        question->activateWindow();
        ASSERT_TRUE(waitUntil([&] { return question->isActiveWindow(); }));
        if (pause == 0ms)
            click();
        // Stops when a press has closed the question. A pause of 0 skips the loop, because that
        // case has clicked instead.
        for (auto typed = 0ms; pause > 0ms && typed < 600ms && question->isVisible(); typed += pause) {
            await(sleepFor(pause));
            send(QKeyEvent(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier));
        }
        // Gives the safe answer if nothing has counted so far, and otherwise changes nothing. The
        // result is thus 1 or 0, which the next line compares with isAnswered.
        question->reject();
        EXPECT_EQ(await(std::move(answered)), isAnswered);
        // With no window left to return to, the question is still recorded as the active one.
        EXPECT_EQ(workspace->frontmost, front.value_or(itself));
    }
}

TEST_F(AnswerTest, DoesNotTreatAnswersAsTypingInOtherWindows)
{
    // Created before the question, so the keystrokes in it fall into the time that this object
    // watches.
    const Attention attention;
    auto* const question = new Question;
    Task<int> answered = answer(question);
    workspace->frontmost = Application{.window = quint32(question->winId())};
    // The question is in front at this moment, so the key belongs to the answer.
    keys->lastTypedTime = std::chrono::steady_clock::now();
    question->reject();
    await(std::move(answered));
    EXPECT_TRUE(attention.isUserWaiting());
    // One second ahead is certainly after the question has closed, so this key was meant for
    // another window.
    keys->lastTypedTime = std::chrono::steady_clock::now() + 1s;
    EXPECT_FALSE(attention.isUserWaiting());
}

TEST_F(AnswerTest, RestoresFocusAfterOpening)
{
    auto* const question = new Question;
    question->setAttribute(Qt::WA_ShowWithoutActivating);
    Task<int> answered = answer(question);
    // Plays a window manager that focuses the new window although it asked not to be activated.
    // The editor has to get the focus back without the user's help.
    workspace->frontmost = Application{.window = quint32(question->winId())};
    question->activateWindow();
    EXPECT_TRUE(waitUntil([] { return workspace->frontmost == editor; }));
    question->reject();
    await(std::move(answered));
}

TEST_F(AnswerTest, AcceptsKeysAfterRegainingFocus)
{
    auto* const question = new Question;
    Task<int> answered = answer(question);
    const auto isActive = [&] { return question->isActiveWindow(); };
    ASSERT_TRUE(waitUntil(isActive));
    QWidget other;
    other.show(); // for Qt, the other window is active now, but for the window manager, it's still the question
    ASSERT_TRUE(waitUntil([&] { return !isActive(); }));
    // The question has to become active again by itself, since nothing here activates it.
    ASSERT_TRUE(waitUntil(isActive));
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    QApplication::sendEvent(question->windowHandle(), &escape);
    EXPECT_FALSE(question->isVisible());
    // Changes nothing if Escape has worked. If it hasn't, this lets the await below end, so the
    // test fails instead of hanging.
    question->reject();
    await(std::move(answered));
}

TEST_F(AnswerTest, HandlesADeletedParentAfterLosingFocus)
{
    auto* const parent = new QWidget;
    parent->show();
    Task<int> answered = answer(new Question(parent));
    turnEventLoop();
    // Takes the question along, because it's a child. The deletion can then fall between the
    // question losing the focus and whatever it does about that later.
    callAfter(50ms, parent, [parent] { delete parent; });
    QWidget otherWindow;
    otherWindow.show();
    turnEventLoop();
    // Sleeping doesn't run the event loop, so the deletion after 50 ms is overdue as well when the
    // await starts it again.
    QThread::msleep(200); // so that all timers are due at the same time
    EXPECT_EQ(await(std::move(answered)), Question::safeAnswer);
}

TEST_F(AnswerTest, ClosesNativeDialogs)
{
    for (const bool isStopped : {true, false}) {
        std::stop_source stop;
        auto* const dialog = new QDialog;
        // Qt treats the dialog as visible but puts no window on the screen, as it does when a
        // native dialog takes its place.
        dialog->setAttribute(Qt::WA_DontShowOnScreen);
        Task<> closed = showUntilClosed(dialog, stop.get_token());
        if (isStopped)
            stop.request_stop();
        else
            dialog->reject();
        // Waits with a limit instead of awaiting the task, so that a dialog which doesn't close
        // fails the test.
        EXPECT_TRUE(waitUntil([&] { return closed.isReady(); })) << isStopped;
    }
}

TEST_F(AnswerTest, DialogsCanBeAnsweredInAnyOrder)
{
    QWidget parent;
    parent.show();
    auto* first = new Question(&parent);
    auto* second = new Question(&parent);
    Task<int> firstTask = answer(first);
    Task<int> secondTask = answer(second);

    // The lower question ends first, while the other one still covers it. Neither may close the
    // other or pass on its answer.
    first->finish(1);
    EXPECT_EQ(await(std::move(firstTask)), 1);
    EXPECT_TRUE(second->isVisible());
    second->finish(2);
    EXPECT_EQ(await(std::move(secondTask)), 2);
}

TEST_F(AnswerTest, DoesNotPassFocusToAnotherDialog)
{
    for (const bool isUnsolicited : {true, false}) {
        auto* const waiting = new Question;
        waiting->setAttribute(Qt::WA_ShowWithoutActivating, isUnsolicited);
        Task<int> later = answer(waiting);
        // The user has gone back to the editor and left the first question open.
        workspace->frontmost = editor;

        auto* const question = new Question;
        Task<int> answered = answer(question);
        ASSERT_TRUE(waitUntil([&] { return question->isActiveWindow(); }));
        // Makes sure that the focus has really moved, or the check after finish() would prove
        // nothing.
        ASSERT_NE(workspace->frontmost, editor);
        question->finish(1);
        await(std::move(answered));
        EXPECT_EQ(workspace->frontmost, editor) << isUnsolicited;

        waiting->reject();
        await(std::move(later));
    }
}

TEST_F(AnswerTest, ReturnsFocusToTheWindowBelow)
{
    QWidget settings;
    for (QWidget* parent : {static_cast<QWidget*>(nullptr), &settings}) {
        // Hidden in the first round, where the question has no parent, and shown in the second.
        settings.setVisible(parent);
        workspace->frontmost = editor;
        auto* const question = new Question(parent);
        Task<int> answered = answer(question);
        workspace->frontmost = Application{.window = quint32(question->winId())};
        question->finish(1);
        // The question is finished but the focus isn't back yet. Until the task has been awaited,
        // the parent has to count as asking.
        EXPECT_EQ(isAsking(settings), parent != nullptr)
            << "the settings would think that the user had switched windows";
        await(std::move(answered));
        EXPECT_EQ(workspace->frontmost->window, parent ? quint32(settings.winId()) : editor.window);
        EXPECT_FALSE(isAsking(settings));
    }
}

TEST_F(AnswerTest, FindsTheWindowBehindAnAlert)
{
    const Application video{.window = 6000}; // always on top of other windows
    // The video comes first, but the editor has to be found behind the question.
    workspace->shown = {video, editor};
    for (const bool hasField : {false, true}) {
        workspace->frontmost = editor;
        auto* const question = new Question;
        if (hasField)
            (new QLineEdit(question))->setFocus();
        Task<int> answered = answer(question);
        ASSERT_NE(workspace->frontmost, editor);
        // A question with a focused text field hides the window behind it from the caller, and so
        // does any other window in front, as the next check shows.
        EXPECT_EQ(applicationBehindQuestion(), hasField ? std::nullopt : std::optional(editor));
        workspace->frontmost = video;
        EXPECT_EQ(applicationBehindQuestion(), std::nullopt);
        question->reject();
        await(std::move(answered));
    }
}

TEST_F(AnswerTest, PanelsDoNotPassFocusToDialogs)
{
    // Makes open() public for this test.
    struct Panel : FloatingPanel
    {
        using FloatingPanel::open;
    } panel;
    for (const bool isUnsolicited : {true, false}) {
        auto* const waiting = new Question;
        waiting->setAttribute(Qt::WA_ShowWithoutActivating, isUnsolicited);
        Task<int> later = answer(waiting);
        // This pause and the following ones let each change of focus settle, so that a delayed
        // reaction to one step isn't mistaken for the result of the next.
        await(sleepFor(250ms));
        QWidget otherWindow;
        otherWindow.show();
        workspace->frontmost = editor;
        await(sleepFor(250ms));
        panel.open({}, editor);
        ASSERT_TRUE(waitUntil([&] { return QGuiApplication::focusWindow() == panel.windowHandle(); }));
        await(sleepFor(250ms));

        panel.dismiss();
        // The panel has closed, and the focus has landed on the waiting question. It has to move
        // on to the editor, which was passed to open().
        workspace->frontmost = Application{.window = quint32(waiting->winId())}; // the window manager has chosen it
        EXPECT_TRUE(waitUntil([&] { return workspace->frontmost == editor; })) << isUnsolicited;

        waiting->reject();
        await(std::move(later));
    }
}

TEST_F(AnswerTest, DialogsDoNotOverlap)
{
    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    std::vector<Task<int>> answers;
    QList<Question*> open;
    for (const bool isUnsolicited : {true, true, false, true, true}) {
        auto* const question = new Question;
        question->setAttribute(Qt::WA_ShowWithoutActivating, isUnsolicited);
        // A quarter of the width and of the height is a sixteenth of the area, so five questions
        // cover less than a third of the screen and have room side by side.
        question->resize(screen.size() / 4);
        answers.push_back(answer(question));
        EXPECT_TRUE(screen.contains(question->geometry()));
        for (const Question* other : open)
            EXPECT_FALSE(question->geometry().intersects(other->geometry())) << "question " << open.size();
        open.append(question);
    }

    auto* const large = new Question;
    // Too large to avoid the others, so it only has to stay within the screen.
    large->resize(screen.size() * 0.9);
    answers.push_back(answer(large));
    EXPECT_TRUE(screen.contains(large->geometry()));

    // Ends all open questions at once, each with its safe answer.
    setUserPresent(false);
    for (Task<int>& task : answers)
        await(std::move(task));
    setUserPresent(true);
}
