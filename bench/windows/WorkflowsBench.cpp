/*
 * Measures the processor time that workflows take in four places: matching triggers against a mail
 * list, showing the approval window, showing and switching the cards of a sorted inbox, and
 * looking through calendar files before a briefing. The mails and the model's replies are made up
 * here, so no model is asked. The last part switches automation on and leaves it on, so anything
 * measured after it would share the processor with the scheduler.
 */
#include "actions/ActionCoordinator.h"
#include "actions/mail/MailText.h"
#include "BenchApplication.h"
#include "chat/window/ChatWindowController.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "Timing.h"
#include "workflows/approval/WorkflowApprovalWindowController.h"
#include "workflows/extraction/AIContentExtractor.h"
#include "workflows/scheduler/AutomationScheduler.h"
#include "workflows/triage/InboxSorting.h"
#include "workflows/triage/InboxTriageContentView.h"
#include "workflows/triage/TriageCard.h"
#include "workflows/WorkflowStore.h"
#include "workflows/WorkflowTriggerMatcher.h"

#include <QDir>
#include <QRegularExpression>
#include <QScrollArea>
#include <QScrollBar>
#include <QTabBar>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
// Counts processor time instead of time that passes. A sleep within the work therefore lets the
// event loop lay out and paint, while its idle part adds next to nothing.
double onMainThread(const std::function<void()>& work)
{
    return processorMilliseconds(Threads::thisOne, work);
}

QList<MailMessage> mails(int count)
{
    QList<MailMessage> mails;
    for (int number = 1; number <= count; ++number)
        mails.append({.id = QString::number(number),
                      .sender = {u"Ann Lee"_s, u"ann@example.com"_s},
                      .subject = u"Report %1"_s.arg(number),
                      .text = u"The figures are attached. "_s.repeated(19)});
    return mails;
}

/// Puts the emails into two groups, in turn.
QString replyFor(int count)
{
    // The numbers start at 1 as in mails(), and odd ones are urgent, so 400 emails give two groups
    // of 200. The objects follow each other without commas or an enclosing array.
    QString reply;
    for (int number = 1; number <= count; ++number)
        reply +=
            uR"({"number": %1, "group": "%2", "summary": "Ann asks for the figures.", "reply": "Gladly, by Friday."})"_s
                .arg(QString::number(number), number % 2 ? u"urgent"_s : u"reply"_s);
    return reply;
}

void matching()
{
    const QList<MailMessage> listed = mails(1000);
    const QString list = MailText::formatEmailList(listed);
    const WorkflowDefinition workflow = WorkflowStore::builtIn();
    // Serves as a yardstick: one search of the whole list for each pattern, including the time to
    // compile it.
    const double whole = onMainThread([&] {
        for (const QString& pattern : workflow.trigger.contentPatterns)
            std::ignore = list.contains(QRegularExpression(
                pattern, QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption));
    });
    const double each = onMainThread(
        [&] { WorkflowTriggerMatcher().checkTriggers({workflow}, {}, {.output = list, .lists = {.mails = listed}}); });
    std::printf("Matching 1,000 mails: %.1f ms, the patterns over the whole list: %.1f ms\n", each, whole);
}

void approval()
{
    Task<std::optional<TriggerData>> answer;
    const double shown = onMainThread([&] {
        TriggerData data;
        const ExtractedFields found =
            AIContentExtractor::regexExtract(u"Subject: Plan\nMay 4 at 3 PM "_s.repeated(700));
        for (const auto& [field, value] : found.asKeyValueRange())
            data.insert(TriggerKey::forField(field), value);
        // The task is kept outside the lambda, so that it outlives the measurement. It's awaited
        // afterwards, so that it has ended before the inbox is measured.
        answer = WorkflowApprovalWindowController::present(WorkflowStore::builtIn(), data, 1s);
        await(sleepFor(500ms));
    });
    await(std::move(answer));
    std::printf("From the reply to the approval window: %.1f ms\n", shown);
}

void triage()
{
    TriageReplies replies(ActionCoordinator::shared());
    QWidget window;
    auto* column = new QVBoxLayout(&window);
    window.resize(700, 640);
    window.show();
    await(sleepFor(500ms));

    QWidget* view = nullptr;
    const auto show = [&](int count) {
        delete std::exchange(view,
                             new InboxTriageContentView(InboxSorting::sorted(mails(count), replyFor(count)), replies));
        column->addWidget(view);
        await(sleepFor(2s));
    };
    std::printf("From the reply to the cards of 20 mails: %.1f ms\n", onMainThread([&] { show(20); }));

    show(400);
    const auto cardCount = [&] { return view->findChildren<TriageCard*>().size(); };
    // Cards are added as the user scrolls down, so this scrolls to the end until the first group
    // has all its 200 cards.
    while (cardCount() < 200) {
        view->findChild<QScrollArea*>()->verticalScrollBar()->triggerAction(QScrollBar::SliderToMaximum);
        QCoreApplication::processEvents();
    }
    await(sleepFor(1s));
    double longest = onMainThread([&] { view->findChild<QTabBar*>()->setCurrentIndex(1); });
    // Changing the tab counts as the first turn. Further turns are timed one by one until at most
    // 30 cards are left, because the longest one is how long the window can't respond.
    do
        longest = std::max(longest, onMainThread([] { QCoreApplication::processEvents(); }));
    while (cardCount() > 30);
    std::printf("Longest turn after changing between groups of 200 cards: %.1f ms\n", longest);
    delete view;
}

void briefings()
{
    const QString folder = QDir::home().filePath(u".calendars/Work/"_s);
    QDir().mkpath(folder);
    for (int number = 0; number < 5000; ++number) {
        QFile file(folder + QUuid::createUuid().toString(QUuid::WithoutBraces) + u".ics"_s);
        // The events are two hours apart. Number 4000 began an hour ago and number 4001 begins in
        // an hour, so 4,001 events lie in the past and 999 ahead, with none about to start.
        const QString start =
            QDateTime::currentDateTime().addSecs((number - 4000) * 7200 - 3600).toString(u"yyyyMMddTHHmmss");
        file.open(QIODevice::WriteOnly);
        file.write(u"BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:%1\nSUMMARY:Plan\nDTSTART:%2\nEND:VEVENT\nEND:VCALENDAR\n"_s
                       .arg(number)
                       .arg(start)
                       .toUtf8());
    }
    Settings::shared().automationEnabled.set(true);
    Settings::shared().meetingPrepEnabled.set(true);
    AutomationScheduler::shared().followSettings();
    // Leaves time for the first look, which has to read the files, so that the looks below find
    // them unchanged.
    await(sleepFor(5s));
    QList<double> looks;
    for (int count = 0; count < 11; ++count)
        looks << processorMilliseconds(Threads::all, [] { await(AutomationScheduler::shared().catchUp()); });
    // Of 11 sorted times, the one at index 5 is the median.
    std::ranges::sort(looks);
    std::printf("A look at 5,000 unchanged event files, all threads: %.1f ms\n", looks[5]);

    ChatController& chat = ChatController::shared();
    const QString briefing = u"## Open Threads\n\n- **Budget**: Ann waits for the figures\n- Hiring\n\n"_s.repeated(6);
    for (const char* which : {"first", "next"}) {
        std::printf("From the reply to the %s briefing: %.1f ms\n", which, onMainThread([&] {
                        await(chat.showUnsolicited(u"Meeting Prep: Plan"_s, briefing, {}));
                        ChatWindowController::shared().showWithoutActivating();
                        await(sleepFor(500ms));
                    }));
    }
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    matching();
    approval();
    triage();
    briefings();
}
