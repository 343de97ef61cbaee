#include "dictation/UnpastedTexts.h"

#include "base/EitherStop.h"
#include "base/EnumTable.h"
#include "platform/KeyWatcher.h"
#include "platform/Pasteboard.h"
#include "platform/PointerWatcher.h"
#include "ui/windows/Alert.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace {
struct Reason
{
    Obstacle obstacle;
    bool isFailure;
    const char* message;
};

constexpr Reason reasons[] = {
    {Obstacle::notTaken, true, QT_TRID_NOOP("paste.failed.message")},
    {Obstacle::notReplaced, false, QT_TRID_NOOP("paste.notReplaced.message")},
    {Obstacle::noKeys, false, QT_TRID_NOOP("paste.noKeys.message")},
    {Obstacle::placeLeft, false, QT_TRID_NOOP("paste.placeLeft.message")},
    {Obstacle::numbers, true, QT_TRID_NOOP("paste.numbers.message")},
    {Obstacle::clipboardHeld, true, QT_TRID_NOOP("paste.clipboardHeld.message")},
};
static_assert(isInEnumOrder(reasons, &Reason::obstacle));

constexpr auto moment = 500ms; ///< in which a program may come back for what it has read

/// Notices when the user pastes the text themselves.
class OwnPaste : public QObject
{
public:
    explicit OwnPaste(const QString& text)
    {
        connect(&PointerWatcher::shared(), &PointerWatcher::pressed, this, [this] { m_clicked = Clock::now(); });
        connect(&Pasteboard::shared(), &Pasteboard::readInFront, this, [this, text](const QString& read) {
            const Clock::time_point now = Clock::now();
            const Clock::time_point touched = std::max(m_clicked, KeyWatcher::shared().lastKey());
            if (read == text && now < touched + 2s)
                m_done.request_stop();
        });
    }

    std::stop_source done() const { return m_done; }

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point m_clicked;
    std::stop_source m_done;
};

/// False when the user has closed the alert, and true when they have pasted the text or there is a newer one.
Task<bool> showUntilPasted(QStringList texts, Reason reason, bool isLate, std::stop_token replaced)
{
    const OwnPaste paste(texts.first());
    const std::stop_token pasted = paste.done().get_token();
    const EitherStop end(replaced, pasted);
    const QString message = (QStringList{qtTrId(reason.message)} + texts).join(u"\n\n"_s);
    const QString title = reason.isFailure ? qtTrId("paste.failed.title") : qtTrId("paste.ready.title");
    co_await (reason.isFailure ? warn : tell)(title, message, nullptr, end.token(), isLate);
    co_return end.token().stop_requested();
}
} // namespace

Task<> showUnpasted(QString text, Obstacle obstacle, Attention asked)
{
    static QStringList texts;
    static std::stop_source shown;
    std::exchange(shown, {}).request_stop();
    const std::stop_token replaced = shown.get_token();
    texts.removeAll(text);
    texts.prepend(text);
    const bool isForKeys = obstacle == Obstacle::placeLeft || obstacle == Obstacle::noKeys; // in the other window
    const bool isLate = isForKeys || !asked.isHeld();
    while (co_await showUntilPasted(texts, reasons[size_t(obstacle)], isLate, replaced)) {
        if (replaced.stop_requested())
            co_return;
        texts.removeFirst();
        if (texts.isEmpty())
            co_return;
        // The program may come back for the text that it has just read.
        Pasteboard& pasteboard = Pasteboard::shared();
        const int changes = pasteboard.changeCount();
        co_await sleepFor(moment, replaced);
        const auto borrowed = co_await pasteboard.borrow();
        if (replaced.stop_requested())
            co_return;
        if (pasteboard.changeCount() == changes) // or the user has copied something
            co_await pasteboard.setText(texts.first());
    }
    texts.clear();
}
