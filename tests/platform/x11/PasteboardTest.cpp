/*
 * Exercises the shared Pasteboard on a real X server: what it puts on the clipboard, what it reads
 * back, and how long it waits for other programs. Those are played by xterm, by further
 * X11Connections that own the selection or answer by hand, and by copyForUser(), which doesn't
 * count as an own change. Reading and writing are tasks, so the tests await them, and some first
 * check that a task isn't ready yet. All tests share one clipboard, so a test sets up the contents
 * it needs.
 */
#include "platform/Pasteboard.h"
#include "base/process/Process.h"
#include "platform/linux/x11/X11Connection.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QProcess>
#include <signal.h>

using namespace Qt::StringLiterals;

TEST(PasteboardTest, RestoresEveryFormat)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    // None of these has plain text, so copiedText() has to be empty again later. The private
    // format and the SVG show that formats next to a picture survive.
    const Pasteboard::Contents pictures[] = {
        {{u"image/png"_s, "\x89PNG and so on"}, {u"application/x-own"_s, "own"}},
        {{u"image/png"_s, "\x89PNG and so on"}, {u"image/svg+xml"_s, "<svg/>"}},
        {{u"image/bmp"_s, "BM and so on"}}, // from Windows programs, for example
    };
    for (const Pasteboard::Contents& picture : pictures) {
        ASSERT_TRUE(await(pasteboard.setContents(picture)));
        const Pasteboard::Contents savedContents = await(pasteboard.contents()).value();
        ASSERT_TRUE(await(pasteboard.setText(u"text"_s)));
        EXPECT_EQ(await(pasteboard.copiedText()).text, u"text"_s);

        ASSERT_TRUE(await(pasteboard.setContents(savedContents)));
        EXPECT_EQ(await(pasteboard.copiedText()).text, QString());
        EXPECT_EQ(await(pasteboard.contents()), picture);
    }
}

TEST(PasteboardTest, LeavesOutAFormatThatTakesCalcTooLong)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    const QString dif = uR"(application/x-openoffice-dif;windows_formatname="DIF")"_s;
    ASSERT_TRUE(await(pasteboard.setContents({{u"text/plain"_s, "Tom\n"}, {dif, "TABLE\n0,1\n"}})));
    EXPECT_EQ(await(pasteboard.contents()), Pasteboard::ofText(u"Tom\n"_s));
}

// Otherwise, Calc asks how to import them, and then puts each word into its own cell.
TEST(PasteboardTest, OffersLinesToCalcInItsOwnFormats)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    const QString lines = u"application/x-libreoffice-tsvc"_s;
    const QString cell = uR"(application/x-openoffice-sylk;windows_formatname="Sylk")"_s;
    // The first text ends with a line break and is offered as lines. The second doesn't and
    // becomes one SYLK cell, in which the semicolon is doubled and the line break written as an
    // escape character with " :", because a real one would end the record. The single line gets
    // neither format, and neither does Writer.
    const std::tuple<QString, QString, QByteArray, QByteArray> cases[] = {
        {u"libreoffice-calc"_s, u"one\ntwo\n"_s, "one\ntwo\n", {}},
        {u"libreoffice-calc"_s, u"\"one\";\ntwo"_s, {}, "ID;PCALCOOO32\nC;X1;Y1;K\"\"one\";;\x1b :two\"\nE\n"},
        {u"libreoffice-calc"_s, u"one"_s, {}, {}},
        {u"libreoffice-writer"_s, u"one\ntwo"_s, {}, {}},
    };
    for (const auto& [program, text, asLines, asCell] : cases) {
        ASSERT_TRUE(await(pasteboard.setContents(Pasteboard::ofText(text), {.nativeIdentifier = program})));
        const Pasteboard::Contents offered = await(pasteboard.contents()).value();
        EXPECT_EQ(offered.value(lines), asLines);
        EXPECT_EQ(offered.value(cell), asCell);
    }
}

TEST(PasteboardTest, WaitsUntilLibreOfficeForgetsOldFormats)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    Pasteboard::Contents selection{{u"text/plain"_s, "selected"}, {u"application/x-openoffice-link"_s, "link"}};
    const Pasteboard::Contents formatted{{u"text/plain"_s, "copied"}, {u"text/html"_s, "<b>copied</b>"}};
    const Pasteboard::Contents nothing;
    // The case with false has to come last, because selection keeps the internal id that's
    // inserted for it.
    for (const auto& [isPlain, copied] : {std::pair(true, formatted), {true, nothing}, {false, formatted}}) {
        const auto before = std::chrono::steady_clock::now();
        if (!isPlain)
            selection.insert(u"application/x-libreoffice-internal-id-7"_s, "id");
        ASSERT_TRUE(await(pasteboard.copyForUser(selection)));
        EXPECT_EQ(await(pasteboard.copiedSelection({})).text, u"selected"_s);
        ASSERT_TRUE(await(pasteboard.copyForUser(copied)));
        // Lets another program ask which formats there are, before the text replaces them.
        await(runProcess({u"xclip"_s, {u"-o"_s, u"-selection"_s, u"clipboard"_s, u"-t"_s, u"TARGETS"_s}}));
        Task<bool> isSet = pasteboard.setText(u"text"_s);
        // With the internal id, the text has to be set at once. Without it, setText() may take its
        // time, and more than two seconds have to pass since the start of the round.
        EXPECT_TRUE(isPlain || isSet.isReady());
        ASSERT_TRUE(await(std::move(isSet)));
        EXPECT_TRUE(!isPlain || std::chrono::steady_clock::now() - before > 2s);
    }
}

TEST(PasteboardTest, IgnoresAClearedClipboard)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    X11Connection other;
    const xcb_window_t window = xcb_generate_id(other.get());
    xcb_create_window(other.get(), 0, window, other.root(), 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                      XCB_COPY_FROM_PARENT, 0, nullptr);
    const int before = pasteboard.changeCount();
    // The first round takes the clipboard and counts as one change. The second leaves it without
    // an owner, and the count, still compared with the one from before both rounds, has to stay
    // the same.
    for (const auto& [owner, changes] : {std::pair(window, 1), std::pair(xcb_window_t(XCB_NONE), 1)}) {
        xcb_set_selection_owner(other.get(), owner, other.atom("CLIPBOARD"), XCB_CURRENT_TIME);
        xcb_flush(other.get());
        EXPECT_TRUE(waitUntil([&] { return pasteboard.changeCount() == before + changes; }));
        EXPECT_TRUE(staysSo([&] { return pasteboard.changeCount() == before + changes; }, 100ms));
    }
}

TEST(PasteboardTest, DoesNotWaitForAHungProgram)
{
    // A stopped process doesn't answer requests for the selection.
    QProcess owner;
    owner.start(u"xterm"_s, {u"-xrm"_s, u"XTerm*selectToClipboard: true"_s, u"-e"_s, u"echo word; sleep 60"_s});
    Pasteboard& pasteboard = Pasteboard::shared();
    // A double click copies the word as soon as the terminal shows it.
    const QStringList click = u"search --sync --onlyvisible --class xterm windowfocus --sync mousemove --window %1 8 8 "
                              "click --repeat 2 1"_s.split(u' ');
    // The clicks are repeated until one hits the word, since the terminal may not show it yet.
    ASSERT_TRUE(waitUntil([&] {
        QProcess::execute(u"xdotool"_s, click);
        return await(happened(&pasteboard, &Pasteboard::changed, 500ms));
    }));
    kill(pid_t(owner.processId()), SIGSTOP);

    Task<std::optional<Pasteboard::Contents>> contents = pasteboard.contents();
    EXPECT_FALSE(contents.isReady()) << "blocked the event loop";
    // No value at all differs from an empty clipboard, which would be empty Contents.
    EXPECT_EQ(await(std::move(contents)), std::nullopt);
    EXPECT_EQ(await(pasteboard.copiedText()), CopiedText());
    // SIGKILL also ends a stopped process, while SIGTERM would wait until it continues.
    owner.kill();
    owner.waitForFinished();
}

TEST(PasteboardTest, WaitsUntilTheTargetDetectsTheNewClipboard)
{
    X11Connection other;
    const xcb_window_t window = xcb_generate_id(other.get());
    xcb_create_window(other.get(), 0, window, other.root(), 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT,
                      XCB_COPY_FROM_PARENT, 0, nullptr);
    // The window announces that it answers pings, so the pasteboard can ask whether it has handled
    // the events before them.
    const xcb_atom_t ping = other.atom("_NET_WM_PING");
    xcb_change_property(other.get(), XCB_PROP_MODE_REPLACE, window, other.atom("WM_PROTOCOLS"), XCB_ATOM_ATOM, 32, 1,
                        &ping);
    std::optional<xcb_client_message_event_t> question;
    QObject::connect(&other, &X11Connection::received, [&question](const xcb_generic_event_t* event) {
        if ((event->response_type & 0x7f) == XCB_CLIENT_MESSAGE)
            question = *reinterpret_cast<const xcb_client_message_event_t*>(event);
    });
    const auto copy = [&] {
        xcb_set_selection_owner(other.get(), window, other.atom("CLIPBOARD"), XCB_CURRENT_TIME);
        other.synchronize();
    };

    Pasteboard& pasteboard = Pasteboard::shared();
    copy();
    EXPECT_TRUE(await(pasteboard.setContents(Pasteboard::ofText(u"text"_s), {.window = other.root()})));
    EXPECT_FALSE(question) << "a hanging program shouldn't block pasting into another one";
    copy();
    Task<bool> set = pasteboard.setContents(Pasteboard::ofText(u"next"_s), {.window = window});
    ASSERT_TRUE(waitUntil([&] { return question.has_value(); }));
    EXPECT_FALSE(set.isReady());
    // The answer to a ping is the same message, sent back to the root window with that window in
    // it.
    question->window = other.root();
    xcb_send_event(other.get(), false, other.root(), XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                   reinterpret_cast<const char*>(&*question));
    xcb_flush(other.get());
    EXPECT_TRUE(await(std::move(set)));
}

TEST(PasteboardTest, WaitsForASeparateClipboardConnection)
{
    X11Connection program;
    X11Connection thread;
    const auto newWindow = [](X11Connection& server) {
        const xcb_window_t window = xcb_generate_id(server.get());
        xcb_create_window(server.get(), 0, window, server.root(), 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                          XCB_COPY_FROM_PARENT, 0, nullptr);
        server.synchronize();
        return window;
    };
    const xcb_window_t window = newWindow(program);
    // The target's window belongs to one connection and the clipboard to another, as in programs
    // that handle it in a thread of its own.
    xcb_set_selection_owner(thread.get(), newWindow(thread), thread.atom("CLIPBOARD"), XCB_CURRENT_TIME);
    thread.synchronize();
    std::optional<xcb_selection_request_event_t> question;
    bool hasLost = false;
    QObject::connect(&thread, &X11Connection::received, [&](const xcb_generic_event_t* event) {
        hasLost = hasLost || event->response_type == XCB_SELECTION_CLEAR;
        // The X server passes requests only to the current owner, so one that comes after the loss
        // was sent directly, to find out whether this connection has caught up.
        if (hasLost && (event->response_type & 0x7f) == XCB_SELECTION_REQUEST)
            question = *reinterpret_cast<const xcb_selection_request_event_t*>(event);
    });

    Pasteboard& pasteboard = Pasteboard::shared();
    Task<bool> set = pasteboard.setContents(Pasteboard::ofText(u"next"_s), {.window = window});
    ASSERT_TRUE(waitUntil([&] { return question.has_value(); }));
    EXPECT_FALSE(set.isReady());
    // The property stays zero, which means a refusal. That's enough of an answer, as it shows that
    // the loss has been processed before.
    const xcb_selection_notify_event_t refusal{.response_type = XCB_SELECTION_NOTIFY, .requestor = question->requestor};
    // X events have 32 bytes, but this struct is shorter, and xcb_send_event() would read beyond
    // it.
    char event[32]{};
    memcpy(event, &refusal, sizeof refusal);
    // Without an event mask, it goes to the connection that created the window.
    xcb_send_event(thread.get(), false, question->requestor, XCB_EVENT_MASK_NO_EVENT, event);
    xcb_flush(thread.get());
    EXPECT_TRUE(await(std::move(set)));
}

TEST(PasteboardTest, ReadsLargeTextAndPasswordHints)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    // Seven characters are nine bytes in UTF-8, so this makes 22.5 MB, and a piece can end within
    // a letter.
    const QString huge = u"größer "_s.repeated(2'500'000); // transferred in several pieces
    ASSERT_TRUE(await(pasteboard.copyForUser(Pasteboard::ofText(huge))));
    EXPECT_FALSE(pasteboard.isOwnChange());
    // EXPECT_EQ would print the whole text if it failed.
    EXPECT_TRUE(await(pasteboard.copiedText()) == CopiedText{huge});

    for (const QByteArray hint : {"secret", "public"}) {
        ASSERT_TRUE(await(pasteboard.setContents({{u"text/plain"_s, "word"}, {u"x-kde-passwordManagerHint"_s, hint}})));
        // The value of the hint decides, since "public" doesn't make the word a password.
        EXPECT_EQ(await(pasteboard.copiedText()), (CopiedText{u"word"_s, hint == "secret"}));
    }
    ASSERT_TRUE(await(pasteboard.setContents({{u"image/png"_s, "\x89PNG"}})));
    EXPECT_EQ(await(pasteboard.copiedText()), CopiedText());
}

TEST(PasteboardTest, RecognizesTextFromMozillasMenus)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    Pasteboard::Contents word = Pasteboard::ofText(u"word"_s);
    // The order matters, because word keeps COMPOUND_TEXT from the second round on.
    for (const auto& [isMozilla, isSelectedToo] : {std::pair(false, true), {true, true}, {true, false}}) {
        if (isMozilla)
            word.insert(u"COMPOUND_TEXT"_s, "word"); // Chromium doesn't offer it
        ASSERT_TRUE(await(pasteboard.copyForUser(word)));
        if (isSelectedToo)
            QGuiApplication::clipboard()->setText(u"word"_s, QClipboard::Selection);
        else
            QGuiApplication::clipboard()->clear(QClipboard::Selection);
        // The flag needs both signs: the Mozilla format, and the same word in the primary
        // selection.
        EXPECT_EQ(await(pasteboard.copiedText()).isUnselected, isMozilla && isSelectedToo);
    }
}

TEST(PasteboardTest, TellsWhichPageAnExtensionCopiedFrom)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    Pasteboard::Contents copy = Pasteboard::ofText(u"word"_s);
    copy.insert(u"chromium/x-source-url"_s, "chrome-extension://abc/p.html");
    ASSERT_TRUE(await(pasteboard.copyForUser(copy)));
    EXPECT_EQ(await(pasteboard.copiedText()).page, u"chrome-extension://abc/p.html"_s);
}
