/*
 * Times a quick action from a synthetic mouse click to the copy keystroke that reaches the field.
 * Each round activates the field, opens the settings, finds the button through the screen reader,
 * moves the pointer there and clicks. The model's canned reply only lets the action finish. A wait
 * that fails ends the bench with exit code 1 and no result.
 */
#include "BenchApplication.h"
#include "e2e/Program.h"
#include "e2e/ScreenReader.h"
#include "Field.h"
#include "platform/linux/x11/X11Connection.h"
#include "support/Await.h"
#include "support/HttpServer.h"

#include <cstdio>
#include <xcb/xtest.h>

using namespace Qt::StringLiterals;

// QuickActionBench: the time from the click on a quick action to the keystroke that copies the selected text. Run it
// under tests/support/with-x.
int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    HttpServer model;
    model.answer("/api/generate", R"({"response": "Fixed.", "done": true})");
    ScreenReader reader;
    Program quorin;
    quorin.useOllama(model.url());
    quorin.addToEnvironment(reader.environment());
    quorin.start();
    if (!model.waitForRequests(1))
        return 1;
    Field field;
    field.setPlainText(u"x = 1"_s);
    field.selectAll();
    field.show();

    X11Connection server;
    std::vector<double> toCopy;
    for (int round = 0; round < 11; ++round) {
        await(sleepFor(1s));
        output(u"xdotool"_s, {u"windowactivate"_s, u"--sync"_s, QString::number(field.winId())});
        quorin.startAgain(); // opens the settings
        // A new null point in each round keeps the button's earlier position from being used
        // again.
        QPoint place;
        const auto findButton = [&] {
            for (const Control& control : reader.controls())
                if (control.name == u"Fix Code")
                    place = control.place.center();
            // `isNull` means both coordinates are 0, which here stands for a button that hasn't
            // been found yet.
            return !place.isNull();
        };
        if (!waitUntil(findButton))
            return 1;
        output(u"xdotool"_s, {u"mousemove"_s, QString::number(place.x()), QString::number(place.y())});
        await(sleepFor(500ms));

        field.copyTime.reset();
        const auto clicked = Clock::now();
        // The events go straight to the X server, so the start of an `xdotool` process doesn't
        // count as waiting time.
        for (const quint8 event : {XCB_BUTTON_PRESS, XCB_BUTTON_RELEASE})
            xcb_test_fake_input(server.get(), event, XCB_BUTTON_INDEX_1, XCB_CURRENT_TIME, XCB_NONE, 0, 0, 0);
        // xcb buffers requests, and without the flush the click might not be sent before the wait.
        xcb_flush(server.get());
        if (!waitUntil([&] { return field.copyTime.has_value(); }))
            return 1;
        toCopy.push_back(milliseconds(*field.copyTime - clicked));
    }
    printf("click to copy keystroke: %.0f ms, at best %.0f ms\n", median(toCopy), std::ranges::min(toCopy));
}
