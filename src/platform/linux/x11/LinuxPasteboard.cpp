#include "platform/linux/x11/LinuxPasteboard.h"

#include "base/text/Text.h"
#include "platform/KeyWatcher.h"
#include "platform/KnownPages.h"
#include "platform/linux/SharedCopy.h"
#include "platform/linux/x11/CalcCells.h"
#include "platform/linux/x11/X11Connection.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "platform/linux/x11/X11Ping.h"
#include "platform/linux/x11/X11Selection.h"
#include "platform/linux/x11/X11SelectionCopy.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <QGuiApplication>
#include <QtEndian>
#include <xkbcommon/xkbcommon-keysyms.h>

using namespace Qt::StringLiterals;

namespace {
/// Where Chromium puts the address of the page that something was copied from.
const QString pageFormat = u"chromium/x-source-url"_s;
const QString timeFormat = u"TIMESTAMP"_s;
/// If a copy has this format, LibreOffice mistakes it for its own latest copy, and pastes that instead.
constexpr QLatin1StringView libreOfficeId = "application/x-libreoffice-internal-id"_L1;

/// Saving a picture in all formats would take a second, so PNG is enough, except for vector graphics. In the DIF
/// format, a whole column from LibreOffice Calc has a million rows.
QStringList worthKeeping(const QStringList& offered)
{
    QStringList kept = SharedCopy::text(offered);
    for (const QString& format : offered) {
        const bool isData = format.contains(u'/') || format == QLatin1StringView(secretHint);
        const bool isSecondPicture = format.startsWith(u"image/") && format != u"image/png" &&
                                     !format.contains(u"svg") && offered.contains(u"image/png");
        if (isData && !isSecondPicture && !format.startsWith(u"text/plain") && !format.startsWith(libreOfficeId) &&
            !format.startsWith(u"application/x-openoffice-dif"))
            kept << format;
    }
    return kept;
}

QStringList worthKeepingOrId(const QStringList& offered)
{
    return worthKeeping(offered) + offered.filter(libreOfficeId);
}

QStringList time(const QStringList& offered)
{
    return offered.contains(timeFormat) ? QStringList{timeFormat} : QStringList();
}

QStringList textAndOrigin(const QStringList& offered)
{
    QStringList chosen = SharedCopy::text(offered);
    for (const QString& format : {QString::fromLatin1(secretHint), pageFormat}) {
        if (offered.contains(format))
            chosen << format;
    }
    // Chromium makes everything that it copies the primary selection. It doesn't offer this format.
    return offered.contains(u"COMPOUND_TEXT") ? chosen + time(offered) : chosen;
}

/// Whether the text isn't selected. Selected text has been the primary selection for a while when it's copied. When
/// Mozilla's programs copy something else, they make it the primary selection right after that.
Task<bool> isUnselected(QByteArray copied)
{
    if (copied.size() != sizeof(quint32) ||
        !X11Selection::belongToSameProgram(X11Selection::ownerOf("PRIMARY"), X11Selection::ownerOf("CLIPBOARD")))
        co_return false;
    const auto selection = (co_await SharedCopy::read("PRIMARY", time)).value_or(SharedCopy::Formats());
    const QByteArray selected = selection.value(timeFormat);
    co_return selected.size() == sizeof(quint32) &&
        qFromUnaligned<quint32>(selected.constData()) >= qFromUnaligned<quint32>(copied.constData());
}

bool isCalc(const Application& application)
{
    return application.nativeIdentifier.endsWith(u"libreoffice-calc", Qt::CaseInsensitive);
}

bool isDialog(quint32 window)
{
    X11Connection& server = X11Connection::shared();
    return server.number(window, "WM_TRANSIENT_FOR") ||
           server.number(window, "_NET_WM_WINDOW_TYPE") == server.atom("_NET_WM_WINDOW_TYPE_DIALOG");
}

/// How many dialogs the program with this window shows.
qsizetype dialogsOf(quint32 window)
{
    return std::ranges::count_if(Workspace::shared().shownApplications(), [window](const Application& shown) {
        return isDialog(shown.window) && X11Selection::belongToSameProgram(shown.window, window);
    });
}

/// Whether a password prompt receives all keys, even if another window is active. It's not enough that the keyboard is
/// grabbed, because other programs grab it, too, such as a full-screen remote desktop.
bool isPromptOpen(quint32 window, X11Keyboard& keyboard)
{
    // GNOME's prompts don't have a window, so no window is active then. Simple window managers never say which window
    // is active.
    X11Connection& server = X11Connection::shared();
    if (!window && server.number(server.root(), "_NET_ACTIVE_WINDOW") == XCB_NONE)
        return true;
    // The target may have become active, so that the prompt is below it. Some desktops also open new windows below the
    // active one while the user is typing.
    bool isBelow = false;
    for (const Application& shown : Workspace::shared().shownApplications()) { // topmost first
        if (shown.window == window)
            isBelow = true;
        else if (shown.kind == ApplicationKind::passwords && (!isBelow || isDialog(shown.window)))
            return keyboard.isGrabbed();
    }
    return false;
}
} // namespace

LinuxPasteboard::LinuxPasteboard(X11Keyboard& keyboard)
    : m_keyboard(keyboard), m_clipboard(QGuiApplication::clipboard()),
      m_selectionCheck([this](QList<xcb_keysym_t> directions, QString before) {
          return selectedAfterSteps(std::move(directions), std::move(before));
      })
{
    connect(m_clipboard, &QClipboard::dataChanged, this, [this] {
        if (isNewCopy(m_isSettingContents))
            noteChange(m_isSettingContents);
    });
    connect(&KeyWatcher::shared(), &KeyWatcher::pastePressed, this,
            [this] { m_pasteTime = std::chrono::steady_clock::now(); });
}

void LinuxPasteboard::noteChange(bool isOwn)
{
    ++m_changeCount;
    m_isOwnChange = isOwn;
    if (!isOwn && !isBorrowed()) {
        m_keyboard.lastTyped(); // reads the click or the key that has copied it, so that this is later
        m_lastUserCopy = {Workspace::shared().frontmostApplication().value_or(Application()).window,
                          std::chrono::steady_clock::now()};
    }
    Q_EMIT changed();
}

bool LinuxPasteboard::isNewCopy(bool isOwn)
{
    // LibreOffice withdraws its old copy before it offers a new one.
    return isOwn || X11Selection::ownerOf("CLIPBOARD");
}

Task<CopiedText> LinuxPasteboard::copiedText()
{
    const Contents copy = (co_await SharedCopy::read("CLIPBOARD", textAndOrigin)).value_or(Contents());
    co_return {.text = QString::fromUtf8(copy.value(u"text/plain"_s)),
               .isSecret = SharedCopy::isSecret(copy),
               .isUnselected = co_await isUnselected(copy.value(timeFormat)),
               .page = QString::fromUtf8(copy.value(pageFormat))};
}

Task<std::optional<Pasteboard::Contents>> LinuxPasteboard::contents()
{
    return SharedCopy::read("CLIPBOARD", worthKeeping);
}

Task<bool> LinuxPasteboard::setContents(Contents contents, Application target)
{
    // Until the application forgets the earlier formats, it would delete the selection, and then ask for one of them.
    constexpr auto remembered = 2100ms;
    const auto left = X11Offer::lastListed() + remembered - std::chrono::steady_clock::now();
    if (m_requestedCopy.remembersFormats && left > 0ms)
        co_await sleepFor(std::chrono::ceil<std::chrono::milliseconds>(left));
    if (isCalc(target))
        contents = CalcCells::withFormatForLines(std::move(contents));
    if (!co_await offer(std::move(contents), true))
        co_return false;
    co_await untilReleasedBy(target.window);
    co_return true;
}

Task<bool> LinuxPasteboard::copyForUser(Contents contents)
{
    return offer(CalcCells::withFormulas(std::move(contents)), false);
}

Task<bool> LinuxPasteboard::offer(Contents contents, bool isOwnChange)
{
    m_newestContents = contents;
    m_lastOffered = std::chrono::steady_clock::now();
    m_paste = std::make_shared<X11Offer::Paste>();
    if (!X11Selection::isOurs("CLIPBOARD"))
        m_previousOwner = X11Selection::ownerOf("CLIPBOARD");
    // If another program has copied something that Qt doesn't know about yet, the X server refuses Quorin's copy. And
    // if one of Quorin's windows closes at the same time, KWin mistakes the notification about the new copy for a
    // cleared clipboard.
    for (int attempt = 0; attempt < 5; ++attempt) {
        m_isSettingContents = isOwnChange;
        auto* const newest = new X11Offer(contents, m_paste);
        connect(newest, &X11Offer::requested, this, &LinuxPasteboard::noteRequest, Qt::QueuedConnection);
        m_clipboard->setMimeData(newest);
        m_isSettingContents = false;
        if (!X11Selection::isOurs("CLIPBOARD"))
            co_await sleepFor(5ms);
        else if (co_await untilCopyIsKnown(isOwnChange))
            co_return true;
    }
    const bool isOurs = X11Selection::isOurs("CLIPBOARD");
    if (isOurs)
        noteChange(isOwnChange); // this desktop doesn't report copies
    co_return isOurs;
}

void LinuxPasteboard::noteRequest(quint32 requestor, bool isFromChromium)
{
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    if (!front || !X11Offer::mayBeFrom(front->window, requestor))
        return;
    const auto now = std::chrono::steady_clock::now();
    constexpr auto moment = 500ms; // some programs, and GNOME itself, read each new copy right away
    if (now < m_lastOffered + moment && m_pasteTime < m_lastOffered)
        return;
    const bool mayLackTextField = isFromChromium && isBrowser(*front) && now > m_chromiumReadTime + 1s;
    m_chromiumReadTime = mayLackTextField ? now : std::chrono::steady_clock::time_point();
    if (!mayLackTextField)
        Q_EMIT readByActiveWindow(QString::fromUtf8(m_newestContents.value(u"text/plain"_s)));
}

Task<> LinuxPasteboard::untilReleasedBy(quint32 window)
{
    const xcb_window_t owner = std::exchange(m_previousOwner, XCB_NONE);
    if (!owner || !window)
        co_return;
    if (X11Selection::belongToSameProgram(owner, window))
        co_return co_await untilCaughtUp(window);
    // LibreOffice's plain X11 interface doesn't answer pings, and has its own thread for the clipboard.
    const quint32 process = X11Selection::processOf(owner);
    if (process && process == X11Selection::processOf(window))
        co_await X11Selection::untilReleased("CLIPBOARD", owner);
}

Task<> LinuxPasteboard::copyFrom(Application frontmost)
{
    forgetLastRequest();
    // Never use Ctrl+C, because any window may be a terminal or contain one, where it would end the running program.
    // Ctrl+Insert is harmless, but if nothing is selected, many code editors copy the line, and some also move the
    // caret.
    // If a program copies nothing, don't read the primary selection instead. Programs refuse to copy a password, but
    // Chromium still offers it as the primary selection.
    if (frontmost.kind == ApplicationKind::terminal) {
        if (!isBuiltOnChromium(frontmost))
            co_await copyPrimarySelection(frontmost);
    } else if (frontmost.kind == ApplicationKind::editor) {
        if (!m_keyboard.selections().isShownIn(frontmost.window) && !co_await hidesSelection(frontmost))
            co_return;
        m_requestedCopy.mayBeLine = !m_keyboard.mayOwnPrimarySelection(frontmost.window);
        const bool takesCopyKeys = frontmost.pasteKeys == PasteKeys::controlV; // elsewhere, they may do something else
        if (!m_requestedCopy.mayBeLine && (!takesCopyKeys || hasKdeEditor(frontmost)))
            co_await copyPrimarySelection(frontmost);
        else if (takesCopyKeys)
            co_await pressCopy(frontmost.window);
    } else if (m_keyboard.isAvailable()) {
        m_requestedCopy.hasOnlyCaret = m_keyboard.selections().hasOnlyCaretIn(frontmost.window);
        co_await pressCopy(frontmost.window);
    }
}

bool LinuxPasteboard::providesNewestSelection(quint32 window)
{
    return X11Selection::belongToSameProgram(X11Selection::ownerOf("PRIMARY"), window) &&
           reportsOnlyFirstSelection(X11Selection::processOf(window));
}

Task<bool> LinuxPasteboard::hidesSelection(Application editor)
{
    if (providesNewestSelection(editor.window))
        co_return !(co_await primarySelection()).isEmpty();
    // A button may also have moved to a terminal in the same window, where the keys would add letters.
    const auto moved =
        hasTerminal(editor) ? std::chrono::steady_clock::time_point() : KeyWatcher::shared().lastMoveIn(editor);
    if (!m_keyboard.mayHideSelection(editor.window, moved) || !hasKdeEditor(editor))
        co_return false;
    SelectionCheck check([this, window = editor.window](QList<xcb_keysym_t> directions, const QString&) {
        return reportedAfterSteps(std::move(directions), window);
    });
    co_return co_await check.isAnythingSelectedInKdeEditor();
}

Task<std::optional<QString>> LinuxPasteboard::reportedAfterSteps(QList<xcb_keysym_t> directions, quint32 window)
{
    m_keyboard.selections().forget(window);
    co_await pressAndRelease(QList<xcb_keysym_t>{XKB_KEY_Shift_L} + directions);
    co_await untilCaughtUp(window);
    if (!m_keyboard.selections().isShownIn(window))
        co_await happened(m_clipboard, &QClipboard::selectionChanged, 100ms);
    const bool isReported = m_keyboard.selections().isShownIn(window) || providesNewestSelection(window);
    const QString selected = isReported ? co_await primarySelection() : QString();
    co_return selected.isEmpty() ? std::nullopt : std::optional(selected);
}

Task<QString> LinuxPasteboard::primarySelection()
{
    const Contents selection = (co_await SharedCopy::read("PRIMARY")).value_or(Contents());
    co_return QString::fromUtf8(selection.value(u"text/plain"_s)).remove(u'\r'); // GTK may send "\r\n"
}

Task<bool> LinuxPasteboard::pressCopy(quint32 window, QList<xcb_keysym_t> keys)
{
    if (!co_await pressAndRelease(std::move(keys)))
        co_return false;
    Q_EMIT copyRequested();
    co_await untilCaughtUp(window);
    co_return true;
}

Task<Selection> LinuxPasteboard::copiedSelection(Application frontmost)
{
    std::shared_ptr<const QMimeData> newest = std::exchange(m_primarySelection, {});
    if (!newest)
        newest = co_await clipboardData();
    if (!newest)
        co_return Selection();
    const QMimeData& copy = *newest;
    const QString copied = copy.text();
    // The same text again means that the last paste hasn't replaced it.
    const bool isUnchanged = copied == std::exchange(m_selectedText, {});
    m_requestedCopy.remembersFormats = X11SelectionCopy::isFromPlainLibreOffice(copy);
    Selection selection(copied);
    selection.kind = X11SelectionCopy::kind(copy);
    selection.isList = X11SelectionCopy::isList(copy);
    selection.isSecret = copy.hasFormat(QLatin1String(secretHint));
    if (selection.kind == Selection::Kind::cells) {
        const CalcCells cells(copy);
        selection.range = cells.range();
        // On a busy computer, each selection that's read delays the answer.
        if (!cells.hasGaps() || !cells.mayBeApart(co_await primarySelection()))
            selection.replaceCells = std::bind_front(&CalcCells::replacedBy, cells);
        // Gnumeric stops offering them on its own, and Escape would discard what the user has started to type.
        m_copiedCellsWindow = copy.hasFormat(u"application/x-gnumeric"_s) ? 0 : frontmost.window;
        const std::optional<Application> front = Workspace::shared().frontmostApplication();
        if (front &&
            front->window == m_copiedCellsWindow) // otherwise, one of Quorin's windows has opened in the meantime
            co_await cancelCellCopy();
    } else if (!isUnchanged && X11SelectionCopy::isCaretLine(copy, m_requestedCopy.hasOnlyCaret)) {
        co_return Selection();
    }
    m_selectedText = copied;
    // After `CalcCells` has read the other formats, Calc's text also has the rows that a filter hides.
    if (selection.kind != Selection::Kind::cells)
        selection.text = X11SelectionCopy::text(copy);
    co_return !m_requestedCopy.mayBeLine || co_await m_selectionCheck.isSelection(selection.text) ? selection
                                                                                                  : Selection();
}

Task<std::shared_ptr<const QMimeData>> LinuxPasteboard::clipboardData()
{
    const std::optional<Contents> copy = co_await SharedCopy::read("CLIPBOARD", worthKeepingOrId);
    co_return copy ? mimeData(*copy) : nullptr;
}

Task<std::optional<QString>> LinuxPasteboard::selectedAfterSteps(QList<xcb_keysym_t> directions, QString)
{
    // Don't use the primary selection for this: KDE's editor only updates it when Shift is released, and the user may
    // be holding it.
    const quint32 window = Workspace::shared().frontmostApplication().value_or(Application()).window;
    if (!co_await pressAndRelease(QList<xcb_keysym_t>{XKB_KEY_Shift_L} + directions))
        co_return std::nullopt;
    // If LibreOffice hasn't noticed yet that its last copy was replaced, it withdraws the new one, too.
    const std::optional<QString> copied = co_await copiedFrom(window, 300ms);
    co_return copied ? copied : co_await copiedFrom(window, 300ms);
}

Task<std::optional<QString>> LinuxPasteboard::copiedFrom(quint32 window, std::chrono::milliseconds patience)
{
    const int before = m_changeCount;
    if (!co_await pressCopy(window) ||
        (m_changeCount == before && !co_await happened(this, &Pasteboard::changed, patience)))
        co_return std::nullopt;
    const std::shared_ptr<const QMimeData> copy = co_await clipboardData();
    co_return copy && !copy->text().isEmpty() ? std::optional(copy->text()) : std::nullopt;
}

Task<> LinuxPasteboard::cancelCellCopy()
{
    m_copiedCellsWindow = 0;
    co_await pressAndRelease({XKB_KEY_Escape});
}

Task<> LinuxPasteboard::copyPrimarySelection(Application application)
{
    const quint32 window = application.window;
    // The primary selection may be an old one from another window.
    if (!m_keyboard.mayOwnPrimarySelection(window))
        co_return;
    Q_EMIT copyRequested();
    co_await untilCaughtUp(window); // a busy application can't provide its selection yet
    const QString text = co_await primarySelection();
    // Terminals also provide it long after they've stopped showing it. A click ends it, unless it was in a menu that
    // copies what's selected.
    const bool isSelected = application.kind != ApplicationKind::terminal ||
                            m_keyboard.selections().isReportedIn(window) ||
                            (!m_keyboard.selections().hasOnlyCaretIn(window) &&
                             co_await wasCopiedIn(window, text, m_keyboard.selections().lastTouched(window, false)));
    if (isSelected && !text.isEmpty())
        handOver(text);
}

void LinuxPasteboard::handOver(const QString& primarySelection)
{
    m_primarySelection = mimeData(ofText(primarySelection));
    noteChange(false);
}

std::shared_ptr<const QMimeData> LinuxPasteboard::mimeData(const Contents& contents)
{
    auto data = std::make_shared<QMimeData>();
    for (const auto& [format, value] : contents.asKeyValueRange())
        data->setData(format, value);
    return data;
}

Task<bool> LinuxPasteboard::wasCopiedIn(quint32 window, QString text, std::chrono::steady_clock::time_point since)
{
    const bool isCopied = m_lastUserCopy.first == window && m_lastUserCopy.second > since;
    co_return isCopied && (co_await copiedText()).text == text;
}

bool LinuxPasteboard::mayHaveUncopiedSelection(const Application& application)
{
    return application.kind != ApplicationKind::terminal && (m_keyboard.selections().isShownIn(application.window) ||
                                                             m_keyboard.mayHideRefusedSelection(application.window));
}

std::chrono::steady_clock::time_point LinuxPasteboard::lastTouched(const Application& application, bool isSelected)
{
    const bool mayDropSelection =
        isSelected && application.kind != ApplicationKind::editor; // editors keep their selection
    return m_keyboard.selections().lastTouched(application.window, mayDropSelection);
}

Task<std::optional<QString>> LinuxPasteboard::currentLine(Application editor, QString selected)
{
    const bool canSelect = reportsSelections(editor);
    // In a terminal, the keys would add letters.
    if (!receivesKeys(editor) || (canSelect ? mayUseTerminal(editor) : !isBuiltOnChromium(editor)))
        co_return QString();
    const auto end = m_selectionCheck.beginSteps();
    if (!selected.isEmpty())
        co_await pressAndRelease({XKB_KEY_Left}); // to its start
    // Don't select anything before the editor is ready. Until then, the user could replace it by typing.
    co_await untilCaughtUp(editor.window);
    // If nothing is selected, editors built on Chromium copy the line.
    const std::optional<QString> line = canSelect ? co_await reportedAfterSteps({XKB_KEY_Home}, editor.window)
                                                  : co_await copiedFrom(editor.window, 300ms);
    if (canSelect && line)
        co_await pressAndRelease({XKB_KEY_Right});
    m_keyboard.selections().forget(editor.window);
    const QList<xcb_keysym_t> steps(characterCount(selected), XKB_KEY_Right);
    if (!selected.isEmpty() && co_await selectedAfterSteps(steps, {}) != selected)
        co_return std::nullopt;
    co_return line.value_or(QString()).section(u'\n', 0, 0);
}

bool LinuxPasteboard::receivesKeys(const Application& frontmost)
{
    return m_keyboard.isAvailable() && !isPromptOpen(frontmost.window, m_keyboard);
}

bool LinuxPasteboard::pastesPrimarySelection(const Application& frontmost) const
{
    return frontmost.kind == ApplicationKind::terminal; // some terminals do, and others paste the clipboard
}

Task<bool> LinuxPasteboard::pressAndRelease(QList<xcb_keysym_t> keys)
{
    m_keyboard.pressAndRelease(keys);
    co_return true;
}

Task<bool> LinuxPasteboard::pasteInto(Application frontmost, std::function<void()> sent)
{
    if (frontmost.pasteKeys == PasteKeys::none || !receivesKeys(frontmost))
        co_return false;
    const std::shared_ptr<X11Offer::Paste> paste = m_paste;
    *paste = {.target = frontmost.window, // until now, only clipboard managers may have read it
              .isBrowser = isBrowser(frontmost)};
    if (pastesPrimarySelection(frontmost))
        m_clipboard->setMimeData(new X11Offer(m_newestContents, paste), QClipboard::Selection);

    // Escape would discard what the user has started to type in a cell.
    if (m_copiedCellsWindow && m_copiedCellsWindow == frontmost.window &&
        !m_keyboard.selections().hasOnlyCaretIn(m_copiedCellsWindow))
        co_await cancelCellCopy();
    m_copiedCellsWindow = 0;
    const qsizetype dialogs = isCalc(frontmost) ? dialogsOf(frontmost.window) : 0;
    // A keyboard without Latin letters doesn't have a V.
    const bool usesInsertKey = frontmost.pasteKeys == PasteKeys::shiftInsert || !m_keyboard.code(XKB_KEY_v);
    if (!co_await pressAndRelease(frontmost.pasteKeys == PasteKeys::pasteKey ? QList<xcb_keysym_t>{XKB_KEY_XF86Paste}
                                  : usesInsertKey ? QList<xcb_keysym_t>{XKB_KEY_Shift_L, XKB_KEY_Insert}
                                                  : QList<xcb_keysym_t>{XKB_KEY_Control_L, XKB_KEY_v}))
        co_return false;
    m_keyboard.notePaste(frontmost.window, QString::fromUtf8(m_newestContents.value(u"text/plain"_s)));
    co_await untilPasteArrived();
    if (sent)
        sent();

    for (int attempt = 0; attempt < 400 && (!paste->wasReadByTarget() || paste->isUncertain()); ++attempt)
        co_await sleepFor(5ms);
    // Calc asks before a table replaces other cells, and refuses to change protected ones. The user may then want to
    // paste the text somewhere else.
    for (int attempt = 0; isCalc(frontmost) && !paste->isDoubtful && attempt < 10; ++attempt) {
        co_await sleepFor(50ms);
        paste->isDoubtful = dialogsOf(frontmost.window) > dialogs;
    }
    if (!paste->wasReadByTarget())
        m_keyboard.notePaste(frontmost.window, {}); // the selected text is still selected
    co_return paste->wasReadByTarget();
}
