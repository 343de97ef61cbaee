#include "dictation/UnpastedTexts.h"

#include "base/EitherStop.h"
#include "base/EnumTable.h"
#include "dictation/DictationSpacing.h"
#include "dictation/SavedClipboard.h"
#include "dictation/TargetContext.h"
#include "dictation/TextDelivery.h"
#include "platform/KeyWatcher.h"
#include "platform/KnownApplications.h"
#include "platform/PointerWatcher.h"
#include "ui/windows/Alert.h"

#include <algorithm>
#include <QRegularExpression>
#include <ranges>

using namespace Qt::StringLiterals;

namespace {
struct Reason
{
    bool isFailure;
    const char* message;
};

constexpr auto reasons = enumTable<Obstacle, Reason>({
    {Obstacle::notAccepted, {true, QT_TRID_NOOP("paste.failed.message")}},
    {Obstacle::notReplaced, {false, QT_TRID_NOOP("paste.notReplaced.message")}},
    {Obstacle::noKeys, {false, QT_TRID_NOOP("paste.noKeys.message")}},
    {Obstacle::placeLeft, {false, QT_TRID_NOOP("paste.placeLeft.message")}},
    {Obstacle::cells, {true, QT_TRID_NOOP("paste.cells.message")}},
    {Obstacle::clipboardHeld, {true, QT_TRID_NOOP("paste.clipboardHeld.message")}},
});

struct Unpasted
{
    QString text;
    Transcript transcript;
    bool isKnown = false; ///< it was there when the user closed the alert
};
QList<Unpasted> unpasted; ///< the newest one first
bool isClosed = false;    ///< the user has closed the alert that lists them

void forget(const QString& text)
{
    unpasted.removeIf([&](const Unpasted& each) { return each.text == text; });
}

/// Whether the texts have the same letters and numbers.
bool differOnlyInMarks(QString one, QString other)
{
    static const QRegularExpression marks(uR"([^\p{L}\p{M}\p{N}]+)"_s, QRegularExpression::UseUnicodePropertiesOption);
    return one.remove(marks).compare(other.remove(marks), Qt::CaseInsensitive) == 0;
}

/// Whether the window shows a letter or notes, and the user hasn't closed the alert that lists them.
bool isForNotes(const Transcript& transcript)
{
    const Application target = transcript.target.value_or(Application());
    return !isClosed && target.kind != ApplicationKind::mail && hasSingleText(target) && !isCode(target);
}

/// The last text that this one follows: the user hasn't moved the cursor since, or only within the same letter or
/// notes.
QList<Unpasted>::iterator lastBefore(const Transcript& transcript)
{
    return std::ranges::find_if(unpasted, [&, isNotes = isForNotes(transcript)](const Unpasted& each) {
        const Transcript& before = each.transcript;
        return before.target == transcript.target && before.selection == transcript.selection &&
               transcript.selection.isEmpty() &&
               (transcript.lastMove <= before.since || (isNotes && differOnlyInMarks(before.page, transcript.page)));
    });
}

constexpr auto moment = 500ms; ///< a program may read the same text again within this time

/// Notices when the user pastes the text. A read only counts soon after a key or a click, because some programs read
/// every new copy immediately.
class OwnPaste : public QObject
{
public:
    explicit OwnPaste(const QString& text)
    {
        connect(&PointerWatcher::shared(), &PointerWatcher::pressed, this, [this] { m_clicked = Clock::now(); });
        connect(&Pasteboard::shared(), &Pasteboard::readByActiveWindow, this, [this, text](const QString& read) {
            const Clock::time_point now = Clock::now();
            const Clock::time_point touched = std::max(m_clicked, KeyWatcher::shared().lastTyped());
            if (read != text || now >= touched + 2s)
                return;
            forget(text); // right away, because the next text may be about to arrive
            m_done.request_stop();
        });
    }

    std::stop_source done() const { return m_done; }

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point m_clicked;
    std::stop_source m_done;
};

} // namespace

bool belongsToUnpasted(const Transcript& transcript)
{
    return isForNotes(transcript) && lastBefore(transcript) != unpasted.end();
}

std::optional<QString> behindUnpasted(const QString& text, const Transcript& transcript)
{
    const auto last = lastBefore(transcript);
    const Application target = transcript.target.value_or(Application());
    if (last == unpasted.end() || target.window == 0 || transcript.isForTerminal())
        return std::nullopt;
    const QString before = unpasted.takeAt(last - unpasted.begin()).text;
    if (isCode(target))
        return before + u'\n' + text;
    return before + DictationSpacing::shared().followingText(before, text, transcript);
}

Task<> showUnpasted(QString text, Obstacle obstacle, Transcript transcript, Pasteboard::Contents userCopy)
{
    static QString onClipboard;
    static Pasteboard::Contents copied; ///< by the user, before the first text
    static std::stop_source shown;
    std::exchange(shown, {}).request_stop();
    const std::stop_token replaced = shown.get_token();
    if (userCopy.value(u"text/plain"_s) != onClipboard.toUtf8()) {
        copied = std::move(userCopy);
        if (isClosed) // the user has gone on to other things
            unpasted.clear();
    }
    forget(text);
    unpasted.prepend({text, transcript});
    // If the user is in another window, or has to paste with their own keys, don't take the keyboard focus.
    const bool isForKeys = obstacle == Obstacle::placeLeft || obstacle == Obstacle::noKeys;
    const bool avoidsFocus = isForKeys || !transcript.attention.isUserWaiting();
    const Reason& reason = reasons[size_t(obstacle)];
    const QString title = reason.isFailure ? qtTrId("paste.failed.title") : qtTrId("paste.ready.title");
    while (!unpasted.isEmpty()) {
        onClipboard = unpasted.first().text;
        const OwnPaste paste(onClipboard);
        const std::stop_token pasted = paste.done().get_token();
        const EitherStop end(replaced, pasted);
        QString message = qtTrId(reason.message);
        for (const Unpasted& waiting : std::as_const(unpasted))
            message += u"\n\n"_s + waiting.text.trimmed(); // may begin with the space after another word
        isClosed = false;
        co_await (reason.isFailure ? warn : tell)(title, message, nullptr, end.token(), avoidsFocus);
        if (!end.token().stop_requested()) { // the user has closed the alert, and may paste the text now
            isClosed = true;
            // If they close a second one without pasting a text, they don't want it. It stays in the clipboard history.
            unpasted.removeIf([](const Unpasted& each) { return each.isKnown; });
            for (Unpasted& each : std::views::reverse(unpasted)) {
                each.isKnown = true;
                if (!differOnlyInMarks(each.text, each.transcript.text)) // the user's own words are already there
                    Q_EMIT TextDelivery::shared().setAside(each.text, each.transcript.target);
            }
            co_await sleepFor(1h, end.token());
        }
        if (!pasted.stop_requested())
            co_return;
        if (unpasted.isEmpty())
            break;
        // The program may read the same text again, so wait before replacing it.
        Pasteboard& pasteboard = Pasteboard::shared();
        const int changes = pasteboard.changeCount();
        co_await sleepFor(moment, replaced);
        const auto borrowed = co_await pasteboard.borrow();
        if (replaced.stop_requested())
            co_return;
        if (pasteboard.changeCount() == changes) // otherwise, the user has copied something
            co_await pasteboard.setText(unpasted.first().text);
    }
    SavedClipboard::shared().restoreAfterPaste(onClipboard, std::chrono::steady_clock::now(), std::move(copied));
}
