/*
 * Drives the overlay with real windows on an X11 display and checks its text, its place and its
 * reaction to clicks. Tests call the controller as a recording would: showOverlay starts one,
 * updateTranscription adds words, showUnfinished names words that are still being worked on, and
 * showComplete or showOutcome reports the end. They then find the overlay among the application's
 * top-level widgets and read its visible labels. Much of its behaviour depends on timers and on
 * the window manager, so many checks wait for a state or make sure that it lasts.
 */
#include "dictation/overlay/RecordingOverlayController.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "ui/labels/Label.h"
#include "ui/windows/Alert.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QDialog>
#include <QLineEdit>
#include <QProcess>
#include <QPushButton>
#include <QToolButton>
#include <QVBoxLayout>
#include <QWindow>

using namespace Qt::StringLiterals;
using Stage = RecordingOverlayController::Stage;

namespace {
// Passed to the controller to shorten its delays, so 3 * second is 180 ms of real time. Tests that
// leave it out run at the normal pace.
constexpr auto second = 60ms; ///< how long a second lasts for the overlay

// Returns null while the overlay is hidden. Many callers use the result without checking it, so
// they must have shown the overlay first.
QWidget* overlayWindow()
{
    for (QWidget* window : QApplication::topLevelWidgets()) {
        if (qobject_cast<RecordingOverlayWindow*>(window) && window->isVisible())
            return window;
    }
    return nullptr;
}

/// The text on the overlay, without explanations. Empty if it's hidden.
QString shownText()
{
    QStringList texts;
    if (const QWidget* window = overlayWindow()) {
        for (const Label* label : window->findChildren<Label*>()) {
            // The labels are joined in the order in which findChildren returns them. Strings such
            // as "3 Finished speaking?" rely on that order, so rearranging the overlay's labels
            // can break tests.
            if (label->isVisible() && label->font() != Theme::font(Theme::Text::caption))
                texts << label->text();
        }
    }
    return texts.join(u' ');
}

// Sends a click through the X server, so it reaches whichever window is on top at that point,
// unlike QPushButton::click(). The call waits for xdotool but not for the event, which arrives
// through the event loop, so callers have to wait for its effect.
void click(const QWidget& widget)
{
    const QPoint place = widget.mapToGlobal(widget.rect().center());
    QProcess::execute(u"xdotool"_s,
                      {u"mousemove"_s, QString::number(place.x()), QString::number(place.y()), u"click"_s, u"1"_s});
}

/// Counts how often a timer wakes up the process.
class Wakes : public QObject
{
public:
    int count = 0;

    // A filter on the application object sees the events of the objects in the main thread,
    // whichever object owns the timer.
    Wakes() { qApp->installEventFilter(this); }
    bool eventFilter(QObject*, QEvent* event) override
    {
        count += event->type() == QEvent::Timer;
        // Lets the event go on to its receiver, so counting doesn't stop the timers from working.
        return false;
    }
};
} // namespace

TEST(RecordingOverlayControllerTest, CancelsPermanentlyWithoutTakingFocus)
{
    QWidget target;
    target.showFullScreen();
    // The target must have the focus beforehand, or the check after the click couldn't show that
    // the overlay left it alone.
    ASSERT_TRUE(waitUntil([&] { return target.isActiveWindow(); }));

    RecordingOverlayController overlay;
    int cancels = 0;
    QObject::connect(&overlay, &RecordingOverlayController::cancelled, [&] {
        ++cancels;
        // Withdraws the words that are still being worked on, which would otherwise give the
        // overlay a reason to stay.
        overlay.showUnfinished({});
    });
    overlay.showOverlay();
    overlay.showUnfinished(u"dear ada"_s);
    // Before the overlay is on the screen, the click would go to the target behind it.
    ASSERT_TRUE(waitUntil([] { return overlayWindow()->windowHandle()->isExposed(); }));
    click(*overlayWindow()->findChild<QToolButton*>());
    ASSERT_TRUE(waitUntil([&] { return cancels != 0; }));
    EXPECT_TRUE(target.isActiveWindow());

    // Results that arrive after the cancellation must not bring the overlay back.
    overlay.updateTranscription(u"late words"_s);
    overlay.showComplete(u"dear ada"_s);
    EXPECT_EQ(shownText(), QString());
    Wakes wakes;
    await(sleepFor(200ms));
    // A hidden overlay must not keep a timer running. The wait itself causes one timer event, so
    // any further one would come from elsewhere.
    EXPECT_EQ(wakes.count, 1) << "more than this wait's own timer";
}

TEST(RecordingOverlayControllerTest, CountsDownDuringPauses)
{
    RecordingOverlayController overlay(second);
    overlay.showOverlay();
    overlay.updateTranscription(u"dear ada"_s);
    QStringList texts{shownText()};
    // Records a text whenever it differs from the one before, so a skipped, repeated or extra step
    // of the countdown shows up in the comparison.
    while (texts.size() < 5) {
        turnEventLoop();
        if (shownText() != texts.last())
            texts << shownText();
    }
    const QStringList expected{uR"(Heard so far "dear ada")"_s, uR"(3 Finished speaking? "dear ada")"_s,
                               uR"(2 Finished speaking? "dear ada")"_s, uR"(1 Finished speaking? "dear ada")"_s,
                               uR"(Release the keys to finish "dear ada")"_s};
    EXPECT_EQ(texts, expected);

    // New words after the countdown has run out must make it start again at 3.
    overlay.updateTranscription(u"dear ada thank you"_s);
    ASSERT_TRUE(waitUntil([&] { return shownText().startsWith(u'3'); }));
    // Speaking on during the countdown has to lead back to "Heard so far" (H) without passing
    // "Release the keys" (R).
    while (!shownText().startsWith(u'H')) {
        ASSERT_FALSE(shownText().startsWith(u'R')) << "told a user who is still speaking to stop";
        overlay.updateTranscription(u"dear ada thank you very much"_s);
        turnEventLoop();
    }
    // An empty update must neither erase the words nor start the countdown within the next 180 ms.
    overlay.updateTranscription({});
    EXPECT_TRUE(staysSo([] { return shownText() == uR"(Heard so far "dear ada thank you very much")"_s; }, 3 * second));
}

TEST(RecordingOverlayControllerTest, DoesNotHideTheNextRecording)
{
    RecordingOverlayController overlay(second);
    overlay.showOverlay();
    overlay.showUnfinished(u"first"_s);
    overlay.showComplete(u"first"_s);
    EXPECT_EQ(shownText(), uR"(Done "first")"_s);

    // Starts a new recording while "Done" is still shown. The timer that would have hidden the old
    // message must not hide this one, and the outcome of an earlier request must not replace
    // "Listening…".
    overlay.showOverlay();
    overlay.showOutcome(Stage::doubt);
    EXPECT_TRUE(staysSo([] { return shownText() == u"Listening…"_s; }, 3 * second));

    overlay.showUnfinished(u"second"_s);
    overlay.showComplete(u"second"_s);
    // With no unfinished words left, the message goes away by itself after its time.
    overlay.showUnfinished({});
    EXPECT_TRUE(waitUntil([] { return shownText().isEmpty(); }));
}

TEST(RecordingOverlayControllerTest, ShowsUnfinishedWordsAfterMessages)
{
    RecordingOverlayController overlay(second);
    overlay.showUnfinished(u"first"_s);
    // Completes a request other than the one that is waiting, so "first" must stay on display as
    // unfinished.
    overlay.showComplete(u"a typed request"_s);
    EXPECT_EQ(shownText(), uR"(Working on it… "first")"_s);
    overlay.showOutcome(Stage::nothingHeard);
    // The message about nothing being heard keeps its time, and the new words appear after it.
    overlay.showUnfinished(u"second"_s);
    EXPECT_TRUE(shownText().startsWith(u"Quorin didn't hear any words"_s));
    EXPECT_TRUE(waitUntil([] { return shownText() == uR"(Working on it… "second")"_s; }));
    // Without a message to be read, withdrawing the words hides the overlay at once.
    overlay.showUnfinished({});
    EXPECT_EQ(shownText(), QString());
}

TEST(RecordingOverlayControllerTest, ShowsWhetherItIsListening)
{
    RecordingOverlayController overlay;
    // False means that listening hasn't begun yet. The first level that arrives shows that it has,
    // even if it is 0, which is mere silence.
    overlay.showOverlay(false);
    EXPECT_EQ(shownText(), u"Please wait…"_s);
    overlay.setLevel(0);
    EXPECT_EQ(shownText(), u"Listening…"_s);
    overlay.updateTranscription(u"dear"_s);
    overlay.showProblem(u"It is muted."_s);
    // New words are added but don't clear the problem. Only an empty problem does so, and the
    // words are kept.
    overlay.updateTranscription(u"dear ada"_s);
    EXPECT_EQ(shownText(), uR"(Quorin can't hear you "dear ada")"_s);
    overlay.showProblem({});
    EXPECT_EQ(shownText(), uR"(Listening… "dear ada")"_s);
}

TEST(RecordingOverlayControllerTest, DoesNotCoverDialogs)
{
    // Compares the overlay with the visible dialogs, including their title bars and borders.
    const auto isClear = [] {
        return std::ranges::none_of(QApplication::topLevelWidgets(), [](const QWidget* window) {
            return qobject_cast<const QDialog*>(window) && window->isVisible() &&
                   window->frameGeometry().intersects(overlayWindow()->geometry());
        });
    };
    RecordingOverlayController overlay;
    overlay.showOverlay();
    // One stop source closes both dialogs at the end.
    std::stop_source answered;
    const Task<> first = tell(u"Secrets"_s, u"Send them?"_s, nullptr, answered.get_token());
    EXPECT_TRUE(isClear());
    const Task<> last = tell(u"Secrets"_s, u"Send them, too?"_s, nullptr, answered.get_token());
    EXPECT_TRUE(isClear());
    overlay.showOverlay();
    // Makes 2200 characters, so that a growing overlay is tested as well as one that has just
    // appeared.
    overlay.updateTranscription(u"many words "_s.repeated(200));
    EXPECT_TRUE(isClear());
    answered.request_stop();
    EXPECT_TRUE(waitUntil([&] { return first.isReady() && last.isReady(); }));
}

TEST(RecordingOverlayControllerTest, ShowsOffersUntilTheNextRecording)
{
    RecordingOverlayController overlay(second);
    int taken = 0;
    const auto offer = [&] { overlay.showOffer(u"dear ada"_s, u"Write It"_s, [&] { ++taken; }); };
    offer();
    EXPECT_EQ(shownText(), uR"(Not right? "dear ada")"_s);
    // Taking the offer runs its action once and hides the overlay.
    overlayWindow()->findChild<QPushButton*>()->click();
    EXPECT_EQ(taken, 1);
    EXPECT_EQ(shownText(), QString());

    offer();
    // A new recording withdraws the offer, so its button must be gone although the window is
    // visible.
    overlay.showOverlay();
    EXPECT_FALSE(overlayWindow()->findChild<QPushButton*>()->isVisible());
    overlay.showUnfinished(u"dear ada"_s);
    overlay.showComplete(u"dear ada"_s);
    // Made while "Done" is displayed, the offer adds its button to that message instead of
    // replacing it with "Not right?".
    offer();
    overlay.showUnfinished({});
    EXPECT_EQ(shownText(), uR"(Done "dear ada")"_s);
    EXPECT_TRUE(overlayWindow()->findChild<QPushButton*>()->isVisible());
    EXPECT_TRUE(waitUntil([] { return shownText().isEmpty(); }));
    EXPECT_EQ(taken, 1);

    const QDateTime now = QDateTime::currentDateTimeUtc();
    // 60 of the overlay's seconds, which are 3.6 s of real time, before now.
    const QDateTime asked = now.addDuration(-second * 60);
    // These three calls must have no effect: the first has a different text, the second a time
    // later than the offer, and the third a time 180 overlay seconds back. The call with the same
    // text and a time 60 seconds back repeats the offer together with its original action.
    overlay.repeatOffer(u"of an earlier request"_s, asked);
    overlay.repeatOffer(u"dear ada"_s, now);
    overlay.repeatOffer(u"dear ada"_s, now.addDuration(-second * 180));
    EXPECT_EQ(shownText(), QString());
    overlay.repeatOffer(u"dear ada"_s, asked);
    overlayWindow()->findChild<QPushButton*>()->click();
    EXPECT_EQ(taken, 2);
    // An offer that has been taken can't be repeated.
    overlay.repeatOffer(u"dear ada"_s, asked);
    EXPECT_EQ(shownText(), QString());
}

TEST(RecordingOverlayControllerTest, LeavesTimeToReadReasons)
{
    RecordingOverlayController overlay(second);
    overlay.showUnfinished(u"dear ada"_s);
    overlay.showOutcome(Stage::verbatim, u"You're offline."_s);
    const QString text = uR"(Pasted word for word You're offline. "dear ada")"_s;
    // An offer for the same words must not replace the reason, nor may the end of the unfinished
    // words cut its time short: it has to stay for at least 5 * 60 = 300 ms.
    overlay.showOffer(u"dear ada"_s, u"Treat It as a Request"_s, [] {});
    overlay.showUnfinished({});
    EXPECT_TRUE(staysSo([&] { return shownText() == text; }, 5 * second));
    // An offer for other words does replace it, as the reason isn't about them.
    overlay.showOffer(u"a typed question"_s, u"Write It as Text"_s, [] {});
    EXPECT_TRUE(shownText().startsWith(u"Not right?"_s));
    EXPECT_TRUE(waitUntil([] { return shownText().isEmpty(); }));

    const QString offered = uR"(Not right? "a typed question")"_s;
    // Once the reason has disappeared and once while it is still shown, the new offer must appear
    // without it.
    for (const bool isShown : {false, true}) {
        overlay.showOutcome(Stage::nothingHeard, u"Say it again."_s);
        if (!isShown)
            EXPECT_TRUE(waitUntil([] { return shownText().isEmpty(); }));
        overlay.showOffer(u"a typed question"_s, u"Write It as Text"_s, [] {});
        EXPECT_EQ(shownText(), offered) << "the reason belonged to an earlier request";
    }
}

TEST(RecordingOverlayControllerTest, PlacesOffersAwayFromControls)
{
    QWidget window;
    auto* const column = new QVBoxLayout(&window);
    QPushButton approve(u"Approve"_s);
    Label text(u"An answer"_s);
    QLineEdit question;
    column->addWidget(&question);
    column->addWidget(&text, 1, Qt::AlignTop);
    column->addWidget(&approve);
    // Fills the screen, so the overlay can't avoid the window and has to choose a place within it.
    window.setGeometry(window.screen()->availableGeometry());
    window.show();
    RecordingOverlayController overlay;
    const auto covers = [](const QWidget& control) {
        return overlayWindow()->geometry().intersects(QRect(control.mapToGlobal(QPoint()), control.size()));
    };
    for (const int height : {30, 300}) { // from the top edge
        question.setFixedHeight(height);
        // Changing the height merely schedules a new layout. This applies it at once, so the offer
        // is placed by the controls' final positions.
        column->activate();
        overlay.showOffer(u"dear ada"_s, u"Write It"_s, [] {});
        EXPECT_FALSE(covers(question) || covers(approve)) << height;
        EXPECT_GT(overlayWindow()->y(), window.height() / 2) << "covers the place where the answer continues";
    }
    // Puts the button at the top and the question at the bottom while the offer is already
    // visible, so the overlay has to notice and move.
    column->setDirection(QBoxLayout::BottomToTop); // as if a window manager had moved the new window
    column->activate();
    EXPECT_TRUE(waitUntil([&] { return !covers(question) && !covers(approve); }));
    std::stop_source answered;
    const Task<> told = tell(u"Secrets"_s, u"Send them?"_s, nullptr, answered.get_token());
    // The dialog appears after the offer, and its button has to be free as soon as tell() returns.
    for (const QWidget* question : QApplication::topLevelWidgets()) {
        if (qobject_cast<const QDialog*>(question) && question->isVisible())
            EXPECT_FALSE(covers(*question->findChild<QPushButton*>()));
    }
    answered.request_stop();
    EXPECT_TRUE(waitUntil([&] { return told.isReady(); }));
    await(sleepFor(50ms)); // until the code that gives the question the keyboard notices that the question is closed
}

TEST(RecordingOverlayControllerTest, PlacesOffersOverHiddenControls)
{
    QWidget chat;
    QWidget letter;
    QPushButton covered(u"New Chat"_s, &chat);
    // Covers the upper half of the chat window, which is where the offer should appear.
    covered.setFixedSize(chat.screen()->availableSize().width(), chat.screen()->availableSize().height() / 2);
    for (QWidget* window : {&chat, &letter}) {
        window->setGeometry(window->screen()->availableGeometry());
        window->show();
        // Waits for each window to come to the front before the next one is shown, so the letter
        // is sure to hide the chat and its button. value(0) also works while the list is still
        // empty.
        ASSERT_TRUE(waitUntil(
            [&] { return Workspace::shared().shownApplications().value(0).window == quint32(window->winId()); }));
    }
    RecordingOverlayController overlay;
    overlay.showOffer(u"fix grammar"_s, u"Write It as Text"_s, [] {});
    const QRect room = letter.screen()->availableGeometry();
    EXPECT_LT(overlayWindow()->geometry().bottom(), room.center().y());
    // Leaves 2 pixels for rounding when the overlay is centred.
    EXPECT_NEAR(overlayWindow()->geometry().center().x(), room.center().x(), 2);

    QPushButton clear(u"Clear"_s);
    const QRect place = overlayWindow()->geometry();
    // Puts a visible control exactly where the offer is. The offer has to move away, and return to
    // the same place once the control is gone.
    clear.setGeometry(place);
    clear.show();
    EXPECT_TRUE(waitUntil([&] { return !overlayWindow()->geometry().intersects(clear.geometry()); }));
    clear.close();
    EXPECT_TRUE(waitUntil([&] { return overlayWindow()->geometry() == place; }));
}

TEST(RecordingOverlayControllerTest, IgnoresEarlyClicksOnOffers)
{
    QPushButton below;
    int clicks = 0;
    QObject::connect(&below, &QPushButton::clicked, [&] { ++clicks; });
    RecordingOverlayController overlay;
    bool isAccepted = false;
    below.showFullScreen();
    ASSERT_TRUE(waitUntil([&] { return below.isActiveWindow(); }));
    overlay.showOffer(u"dear ada"_s, u"Write It as Text"_s, [&] { isAccepted = true; });
    const auto* const button = overlayWindow()->findChild<QPushButton*>();
    ASSERT_TRUE(waitUntil([] { return overlayWindow()->windowHandle()->isExposed(); }));
    // The offer has just appeared under the pointer, so this click must go through to the window
    // below and not accept it. Since the overlay is known to be on the screen, the click doesn't
    // get there merely for being too early.
    click(*button);
    EXPECT_TRUE(waitUntil([&] { return clicks == 1; }));
    EXPECT_FALSE(isAccepted);
    // After this pause the same button must accept a click.
    await(sleepFor(600ms));
    click(*button);
    EXPECT_TRUE(waitUntil([&] { return isAccepted; }));
}

TEST(RecordingOverlayControllerTest, HidesOffersWhileALargeDialogIsOpen)
{
    RecordingOverlayController overlay;
    // Taken before the offer is made, since repeatOffer ignores a time that is later than the
    // offer.
    const QDateTime ordered = QDateTime::currentDateTimeUtc();
    overlay.showOffer(u"remind me at four"_s, u"Write It as Text"_s, [] {});
    ASSERT_FALSE(shownText().isEmpty());
    auto* const fields = new QLabel(u"Location:"_s);
    // With 80% of the screen's width and height, the dialog leaves no room for an offer beside it.
    fields->setMinimumSize(fields->screen()->availableSize() * 0.8);
    std::stop_source answered;
    const auto asked = ask({.title = u"Approve?"_s, .details = fields}, nullptr, answered.get_token());
    EXPECT_TRUE(waitUntil([] { return shownText().isEmpty(); }));
    answered.request_stop();
    EXPECT_TRUE(waitUntil([&] { return asked.isReady(); }));
    // The hidden offer was neither taken nor withdrawn, so it can still be repeated.
    overlay.repeatOffer(u"remind me at four"_s, ordered);
    EXPECT_FALSE(shownText().isEmpty());
}

TEST(RecordingOverlayControllerTest, ShowsTheNewestWords)
{
    RecordingOverlayController overlay;
    overlay.showOverlay();
    // Draws 2200 characters followed by one last word. The pictures can differ only if that word
    // is visible, so the text has to be cut at its beginning rather than at its end.
    const auto picture = [&](const QString& lastWord) {
        overlay.updateTranscription(u"many words "_s.repeated(200) + lastWord);
        return overlayWindow()->grab().toImage();
    };
    const QImage before = picture(u"before"_s);
    EXPECT_NE(before, picture(u"after"_s));
    EXPECT_LE(before.height(), 300);
}

TEST(RecordingOverlayControllerTest, MovesAsideWhenClicked)
{
    QPushButton below;
    int clicks = 0;
    QObject::connect(&below, &QPushButton::clicked, [&] { ++clicks; });
    below.showFullScreen();
    ASSERT_TRUE(waitUntil([&] { return below.isActiveWindow(); }));
    RecordingOverlayController overlay;
    Fingers fingers;
    // Clicking the overlay and typing while it is shown must both make it move aside.
    for (const bool isClick : {true, false}) {
        // Ends the previous round, so that the overlay is placed afresh.
        overlay.hideOverlay();
        overlay.showUnfinished(u"dear ada"_s);
        ASSERT_TRUE(waitUntil([] { return overlayWindow()->windowHandle()->isExposed(); }));
        const QRect before = overlayWindow()->geometry();
        if (isClick)
            click(*overlayWindow());
        else
            fingers.tap("a");
        EXPECT_TRUE(waitUntil([&] { return !overlayWindow()->geometry().intersects(before); })) << isClick;
    }
    // The click on the overlay also reaches the button below, while the key press adds none.
    EXPECT_EQ(clicks, 1);
}
