#include "BenchApplication.h"
#include "commands/CommandExecution.h"
#include "commands/CustomCommandManager.h"
#include "commands/window/CustomCommandsWindowController.h"
#include "support/Await.h"
#include "Timing.h"

#include <cstdio>
#include <QPlainTextEdit>

using namespace Qt::StringLiterals;

// With 500 commands that have five phrases each: the time to search a dictation of 2,000 characters for them, and to
// respond to a key in the prompt field.

namespace {
/// Measures the main thread's processor time, which doesn't include writing the file.
void measure(const char* name, const std::function<void()>& work)
{
    std::vector<double> times;
    for (int round = 0; round < 201; ++round)
        times.push_back(processorMilliseconds(Threads::thisOne, work));
    std::printf("%s: median %.2f ms, longest %.2f ms\n", name, median(times), std::ranges::max(times));
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    CustomCommandManager& store = CustomCommandManager::shared();
    for (int i = 0; i < 500; ++i) {
        const QString phrases = u"make it %1,rewrite as %1,turn this into %1,the %1 style,shorten to %1 words"_s.arg(i);
        store.addCommand({.name = u"Command %1"_s.arg(i),
                          .triggerPhrases = phrases.split(u','),
                          .promptTemplate = u"Rewrite the following text. "_s.repeated(8)});
    }

    const Transcript transcript{
        .text =
            u"Then we make it clear, to the whole team, that this turns into more work. "_s.repeated(30).left(2000)};
    measure("search", [&] { CommandExecution::matchCustomCommand(store.enabledCommands(), transcript); });

    CustomCommandsWindowController window(store);
    window.show();
    await(sleepFor(300ms));
    measure("key", [prompt = window.findChild<QPlainTextEdit*>()] {
        QKeyEvent key(QEvent::KeyPress, Qt::Key_A, Qt::NoModifier, u"a"_s);
        QApplication::sendEvent(prompt, &key);
        for (int i = 0; i < 3; ++i)
            QApplication::processEvents();
    });
    await(store.flush());
}
