#include "BenchApplication.h"
#include "chat/explanation/AnswersPane.h"
#include "chat/window/conversation/ConversationView.h"
#include "Timing.h"

#include <cstdio>

using namespace Qt::StringLiterals;

// Shows an answer of 20,000 characters with ten code blocks, both on a card of the explanation window and in the chat.

namespace {
/// The milliseconds of processor time until the answer is laid out and drawn.
double processorTime(const std::function<void()>& show)
{
    return processorMilliseconds(Threads::all, [&] {
        show();
        for (int i = 0; i < 10; ++i)
            QApplication::processEvents();
    });
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    const QString paragraph = u"The **loop** adds each `price` to the total. "_s.repeated(11) + u"\n\n"_s;
    const QString code = u"```cpp\n"_s + u"total += prices[i] * 2; // twice\n"_s.repeated(15) + u"```\n\n"_s;
    const QString answer = (paragraph.repeated(3) + code).repeated(10);

    AnswersPane pane;
    ConversationView chat;
    for (QWidget* window : std::initializer_list<QWidget*>{&pane, &chat}) {
        window->resize(650, 600);
        window->show();
    }
    std::vector<double> onCard, inChat;
    for (int round = 0; round < 21; ++round) {
        pane.begin({});
        chat.setMessages({});
        QApplication::processEvents();
        onCard.push_back(processorTime([&] { pane.add({}, {answer}); }));
        inChat.push_back(
            processorTime([&] { chat.addMessage({.role = ChatMessage::Role::assistant, .content = answer}); }));
    }
    std::printf("%lld characters: card %.1f ms, chat %.1f ms, ratio %.2f\n", answer.size(), median(onCard),
                median(inChat), median(onCard) / median(inChat));
}
