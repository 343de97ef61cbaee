/*
 * Measures two waits in ten rewrites: from the chord until another program's window is in front,
 * and from the model's reply to the paste. The server's handler stamps `answered`, and the field
 * stamps `pasteTime`. The time for typing into the panel and for asking the model is in neither
 * figure.
 */
#include "BenchApplication.h"
#include "e2e/Program.h"
#include "Field.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"

#include <cstdio>

using namespace Qt::StringLiterals;

// RewriteBench: how long users wait for the Writing Coach. Run it under tests/support/with-x.
int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    HttpServer model;
    Clock::time_point answered;
    model.answer("/api/generate", [&](const HttpServer::Request&) -> QByteArray {
        answered = Clock::now();
        return R"({"response": "Rewritten.", "done": true})";
    });
    Program quorin;
    quorin.useOllama(model.url());
    quorin.start();
    await(sleepFor(2s));
    Field field;
    field.show();

    Fingers fingers;
    std::vector<double> toPanel;
    std::vector<double> toPaste;
    for (int round = 0; round < 10; ++round) {
        await(sleepFor(500ms));
        field.setPlainText(u"What is selected is copied first."_s);
        field.selectAll();
        // Has to come before the chord, or the last round's paste would end this round's wait.
        field.pasteTime.reset();
        fingers.press({"Control_R", "Alt_L"});
        // Taken before the release, so sending the key events is part of the measured time.
        const auto releaseTime = Clock::now();
        fingers.release();
        // Qt itself reports a lost focus 100 ms late, so ask the window manager.
        const auto hasPanel = [] {
            const std::optional<Application> front = Workspace::shared().frontmostApplication();
            // The field belongs to this process, so any frontmost window of another process counts
            // as the panel.
            return front && front->processId != QCoreApplication::applicationPid();
        };
        if (!waitUntil(hasPanel))
            return 1;
        toPanel.push_back(milliseconds(Clock::now() - releaseTime));

        await(sleepFor(300ms));
        fingers.tap("a");
        fingers.tap("Return");
        if (!waitUntil([&] { return field.pasteTime.has_value(); }))
            return 1;
        // Both times belong to this round, as the reset above leaves only a new paste to wait for.
        toPaste.push_back(milliseconds(*field.pasteTime - answered));
    }
    printf("chord to a panel that has the keyboard: %.0f ms, the first time %.0f ms\n", median(toPanel),
           toPanel.front());
    printf("reply to paste: %.0f ms\n", median(toPaste));
}
