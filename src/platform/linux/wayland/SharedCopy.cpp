#include "platform/linux/wayland/SharedCopy.h"

#include "base/Log.h"
#include "base/process/Process.h"
#include "platform/linux/Session.h"
#include "platform/linux/x11/X11ClipboardReader.h"

using namespace Qt::StringLiterals;

namespace {
/// A tool from the package wl-clipboard, which uses the desktop's own protocol for clipboard managers.
ProcessCommand tool(const char* selection, const QStringList& arguments)
{
    QStringList all = arguments;
    if (QByteArrayView(selection) == "PRIMARY")
        all.prepend(u"--primary"_s);
    return {u"wl-paste"_s, all};
}

/// Returns nothing if the tool takes too long.
Task<std::optional<QByteArray>> answer(const char* selection, QStringList arguments)
{
    const ProcessResult result = co_await runProcess(tool(selection, arguments), {.limit = 2s});
    if (result.end == ProcessResult::End::timedOut)
        co_return std::nullopt;
    co_return result.succeeded() ? result.output : QByteArray();
}
} // namespace

bool SharedCopy::isToldByX11()
{
    return session() == Session::gnome;
}

Task<std::optional<SharedCopy::Formats>> SharedCopy::read(const char* selection, Choice choose)
{
    if (isToldByX11())
        co_return co_await onWorker([selection, choose] { return readSelection(selection, choose); });
    const std::optional<QByteArray> list = co_await answer(selection, {u"--list-types"_s});
    if (!list)
        co_return std::nullopt;
    const QStringList formats = choose(QString::fromUtf8(*list).split(u'\n', Qt::SkipEmptyParts));
    std::vector<Task<std::optional<QByteArray>>> answers; // read at the same time
    for (const QString& format : formats)
        answers.push_back(answer(selection, {u"--no-newline"_s, u"--type"_s, format}));
    Formats read;
    bool isWhole = true;
    for (size_t i = 0; i < answers.size(); ++i) {
        const std::optional<QByteArray> data = co_await std::move(answers[i]);
        isWhole = isWhole && data;
        read.insert(formats[qsizetype(i)], data.value_or(QByteArray()));
    }
    co_return isWhole ? std::optional(read) : std::nullopt;
}

Task<> SharedCopy::watch(const char* selection, std::function<void()> changed)
{
    ProcessCommand command = tool(selection, {u"--watch"_s, u"printenv"_s, u"CLIPBOARD_STATE"_s});
    command.arguments = QStringList{u"--pdeathsig"_s, u"TERM"_s, command.program} + command.arguments;
    command.program = u"setpriv"_s; // makes it end together with Quorin
    for (auto pause = 1s;; pause = std::min<std::chrono::seconds>(2 * pause, 1min)) {
        bool hasTold = false; // the first report is about what was already there
        co_await runProcess(command, {.onLine = [&](const QByteArray& state) {
                                const bool isCopy = state == "data" || state == "sensitive";
                                if (isCopy && hasTold)
                                    changed();
                                hasTold = hasTold || isCopy || state == "nil" || state == "clear"; // or it's an error
                            }});
        if (hasTold) {
            logLine(u"The clipboard's watcher has ended, and is started again"_s);
            pause = 1s;
        }
        co_await sleepFor(pause);
    }
}
