#include "platform/linux/wayland/WaylandPasteboard.h"

#include "platform/KeyWatcher.h"
#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/Session.h"
#include "platform/linux/SharedCopy.h"
#include "platform/linux/wayland/DataControl.h"
#include "platform/linux/wayland/PortalKeys.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "platform/ProgramCategories.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <linux/input-event-codes.h>
#include <QScopeGuard>
#include <xkbcommon/xkbcommon-keysyms.h>

using namespace Qt::StringLiterals;

namespace {
QStringList textAndHint(const QStringList& offered)
{
    return SharedCopy::text(offered) + offered.filter(QLatin1StringView(secretHint));
}

/// In spreadsheets, several selected cells become the primary selection, but a single cell doesn't.
bool hasCells(const Application& application)
{
    static constexpr QStringView names[] = {u"libreoffice-calc", u"gnumeric", u"calligrasheets"};
    return std::ranges::any_of(names, [&](QStringView name) {
        return application.nativeIdentifier.endsWith(name, Qt::CaseInsensitive); // "org.kde.calligrasheets"
    });
}

/// LibreOffice Writer reports a selection only once, at its first letter, and keeps giving out what was read first. But
/// if it's asked to copy, it copies what is really selected, or nothing.
bool isWriter(const Application& application)
{
    return application.bundleIdentifier == u"libreoffice-writer";
}

/// Whether the program may copy the caret's line if nothing is selected, and move the caret to its start. KDE's editor
/// does.
bool mayMoveToLineStart(const Application& application)
{
    return application.kind == ApplicationKind::editor || hasKdeEditor(application);
}

/// While the user is typing, a modifier that Quorin holds could turn a letter into a shortcut, such as Ctrl+A. So
/// programs that know the Copy key, which some keyboards have, get that instead of Ctrl+Insert.
QList<xcb_keysym_t> copyKeys(const Application& application)
{
    if (isBuiltOnFirefox(application) || isWriter(application))
        return {XKB_KEY_XF86Copy};
    return {XKB_KEY_Control_L, XKB_KEY_Insert};
}

/// How long to wait for a copy, because a program doesn't say that nothing is selected.
constexpr auto shortWait = 500ms;
/// The same if something certainly is. Then only a busy program, or one that refuses, takes so long.
constexpr auto longWait = 2s;

/// Whether another program runs in this one, which could receive Quorin's keys. Code editors have terminals, too, but
/// people write next to them.
bool isTerminal(const Application& application)
{
    if (application.kind == ApplicationKind::terminal || application.kind == ApplicationKind::editor)
        return application.kind == ApplicationKind::terminal;
    return hasTerminal(application) && !isBuiltOnChromium(application);
}

/// Without GNOME's extension, the program isn't known.
bool isUnknown(const Application& application)
{
    return application.window && application.bundleIdentifier.isEmpty();
}

/// Whether the program can be asked to copy what it shows as selected. If it can, it has to be, because the primary
/// selection may be a password: programs refuse to copy that, but Chromium still offers it there. So does Konqueror,
/// which can also contain KDE's editor.
bool canBeAsked(const Application& application)
{
    const bool isEditor =
        hasKdeEditor(application) && !categoriesOfProgram(application.nativeIdentifier).contains(u"WebBrowser");
    return isUnknown(application) || (application.pasteKeys == PasteKeys::controlV && !isEditor);
}

Pasteboard::Contents besideSelection(Pasteboard::Contents contents)
{
    return SharedCopy::isReportedByX11() ? contents : DataControl::shared().besideSelection(std::move(contents));
}
} // namespace

WaylandPasteboard::WaylandPasteboard(X11Keyboard& keyboard) : LinuxPasteboard(keyboard), m_primarySelections(keyboard)
{
    QClipboard* const clipboard = QGuiApplication::clipboard();
    connect(clipboard, &QClipboard::selectionChanged, this, [this, clipboard] {
        m_isSelectionOffered = m_isPasting && clipboard->ownsSelection();
        if (SharedCopy::isReportedByX11())
            notePrimarySelection();
    });
    if (SharedCopy::isReportedByX11())
        return;
    connect(&DataControl::shared(), &DataControl::selected, this, &WaylandPasteboard::notePrimarySelection);
    connect(&DataControl::shared(), &DataControl::replaced, this, [this] { m_primarySelections.renew(0); });
    connect(&DataControl::shared(), &DataControl::copied, this, [this, clipboard](bool isFirst) {
        // After login, the clipboard manager restores the last copy, before there's a window where the user could copy
        // something. It also fills in an older copy after a password manager has cleared the clipboard.
        m_isOldCopy = DataControl::shared().isCopyFilledIn() ||
                      (isFirst && !clipboard->ownsClipboard() && !ShellWindows::shared().front());
        noteChange(std::exchange(m_expectsOwnCopy, false));
    });
}

void WaylandPasteboard::notePrimarySelection()
{
    ++m_selectionCount;
    Q_EMIT newSelection();
    // Only the active window can have a new primary selection. While it's a Wayland window, Plasma doesn't report
    // Quorin's own primary selection, so this one is the user's.
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const bool isOffered = m_isSelectionOffered && (SharedCopy::isReportedByX11() ||
                                                    (front && front->window < ShellWindows::firstNonX11Number));
    const quint32 window = front && !isOffered ? front->window : 0;
    // After Chromium has copied its selection for Quorin, it reports it again.
    constexpr auto late = 300ms;
    const bool isRepeated = window == m_askedWindow && std::chrono::steady_clock::now() < m_lastAsked + late;
    if (selectionCheck().isStepping() || isRepeated)
        m_primarySelections.renew(window);
    else // if another window has just become active, this may be a password from the previous one
        m_primarySelections.noteSelection(ShellWindows::shared().hasJustSwitched() ? 0 : window);
}

bool WaylandPasteboard::isNewCopy(bool isOwn)
{
    return SharedCopy::isReportedByX11() && LinuxPasteboard::isNewCopy(isOwn);
}

Task<bool> WaylandPasteboard::untilCopyIsKnown(bool isOwn)
{
    // The keystroke would arrive before the desktop has told its own programs about the new copy, and they would paste
    // the previous one.
    if (isOwn)
        PortalKeys::shared().prepare(); // for the paste
    if (SharedCopy::isReportedByX11()) {
        // GNOME reads each new copy as soon as it knows about it, so that the text is still there if its program ends.
        for (auto waited = 0ms; !wasRead() && waited < 300ms; waited += 2ms)
            co_await sleepFor(2ms);
        co_return true;
    }
    m_expectsOwnCopy = isOwn;
    if (wasRead())
        noteChange(std::exchange(m_expectsOwnCopy, false));
    else if (!co_await happened(this, &Pasteboard::changed, 200ms)) // the signal usually takes 1 ms
        co_return m_expectsOwnCopy = false;
    // Clipboard managers now read the new copy. Wait, or one of them would be mistaken for the program that pastes.
    const auto end = std::chrono::steady_clock::now() + 300ms;
    do {
        co_await sleepFor(5ms);
    } while (std::chrono::steady_clock::now() < std::min(lastRead() + 10ms, end));
    co_return true;
}

Task<CopiedText> WaylandPasteboard::copiedText()
{
    const bool isOld = m_isOldCopy;
    CopiedText copied = co_await LinuxPasteboard::copiedText();
    copied.isOld = isOld;
    // When Plasma passes on an X11 program's copy, it leaves out the hint.
    if (!copied.isSecret && !SharedCopy::isReportedByX11()) {
        const Contents copy = (co_await SharedCopy::readFromX11("CLIPBOARD", textAndHint)).value_or(Contents());
        copied.isSecret = SharedCopy::isSecret(copy) && QString::fromUtf8(copy.value(u"text/plain"_s)) == copied.text;
    }
    co_return copied;
}

Task<std::optional<Pasteboard::Contents>> WaylandPasteboard::contents()
{
    std::optional<Contents> contents = co_await LinuxPasteboard::contents();
    m_userCopy = contents.value_or(Contents());
    co_return contents;
}

Task<bool> WaylandPasteboard::setContents(Contents contents, Application target)
{
    return LinuxPasteboard::setContents(besideSelection(std::move(contents)), std::move(target));
}

Task<bool> WaylandPasteboard::copyForUser(Contents contents)
{
    return LinuxPasteboard::copyForUser(besideSelection(std::move(contents)));
}

bool WaylandPasteboard::mayHideSelection(const Application& application)
{
    const auto selected = UserActivity::shared().lastPossibleSelection(application.window);
    // The desktop and the program report the same selection at slightly different times.
    constexpr auto tolerance = 100ms;
    const bool isReported = selected < m_primarySelections.lastSelectedIn(application.window) + tolerance;
    return selected > m_lastReplacements.value(application.window) && (!isReported || !mayMoveToLineStart(application));
}

Task<> WaylandPasteboard::copyFrom(Application frontmost)
{
    forgetLastRequest();
    m_selectedText.clear();
    m_wasSelectionCopied = m_isUnreported = false;
    // If the program has refused to copy something, the user may have typed a request in Quorin's own window since.
    if (frontmost.window != m_refusingWindow || WaylandPrimarySelections::lastTouchedIn(frontmost) >= m_lastAsked)
        m_refusingWindow = 0;
    const bool mayBeUnreported = frontmost.pasteKeys == PasteKeys::controlV &&
                                 (mayHideSelection(frontmost) || m_primarySelections.showsOldSelection(frontmost));
    if (isTerminal(frontmost))
        co_await copyFromTerminal(frontmost);
    else if (hasCells(frontmost)) // they almost always copy something, but if the computer is busy, it takes a while
        co_await askToCopy(frontmost, longWait);
    else if (mayBeUnreported)
        co_await copyUnreported(frontmost);
    else if (m_primarySelections.newest() == frontmost.window)
        co_await copyReported(frontmost);
}

Task<> WaylandPasteboard::copyFromTerminal(Application terminal)
{
    // In a terminal that's built on Chromium, the primary selection may be a password.
    if (m_primarySelections.newest() != terminal.window || isBuiltOnChromium(terminal))
        co_return;
    m_selectedText = co_await primarySelection();
    // If the desktop doesn't report letters, they may have been typed here.
    const auto typed = WaylandPrimarySelections::isTypingReported(terminal) ? std::chrono::steady_clock::time_point()
                                                                            : KeyWatcher::shared().lastTyped();
    const auto touched =
        std::max({typed, WaylandPrimarySelections::lastTouchedIn(terminal), m_lastReplacements.value(terminal.window),
                  LinuxPasteboard::lastTouched(terminal, false)});
    // A click ends the selection, unless it was in a menu that copies it.
    if (!m_selectedText.isEmpty() && (touched <= m_primarySelections.lastFinished() ||
                                      co_await wasCopiedIn(terminal.window, m_selectedText, touched)))
        handOver(m_selectedText);
}

Task<> WaylandPasteboard::copyUnreported(Application frontmost)
{
    const quint32 window = frontmost.window;
    const bool isTypingReported = WaylandPrimarySelections::isTypingReported(frontmost);
    // If nothing may be selected, KDE's editor can't be asked to copy, because that might move the caret. So make it
    // report its selection again.
    if ((!isTypingReported || mayHideSelection(frontmost)) && mayMoveToLineStart(frontmost)) {
        if (co_await showsSelection(frontmost)) {
            m_selectedText = co_await primarySelection();
            co_return co_await copySelected(frontmost);
        }
        m_lastReplacements[window] = std::chrono::steady_clock::now();
        co_return m_primarySelections.forget(window);
    }
    // Plasma doesn't say whether the user has typed over the selected text, or only scrolled.
    const auto selected = UserActivity::shared().lastLikelySelection(window);
    const bool isLikely = selected > m_lastReplacements.value(window) &&
                          (isTypingReported || KeyWatcher::shared().lastTyped() <= selected);
    const bool isSelected = isLikely || (m_primarySelections.newest() == window && !mayBeDeselected(frontmost));
    m_isUnreported = true;
    if (!co_await askToCopy(frontmost, shortWait))
        m_lastReplacements[window] = std::chrono::steady_clock::now();
    if (isSelected)
        m_refusingWindow = window;
}

Task<> WaylandPasteboard::copyReported(Application frontmost)
{
    const bool mayBeGone = mayBeDeselected(frontmost);
    if (isWriter(frontmost)) {
        co_await askToCopy(frontmost, mayBeGone ? shortWait : longWait);
        co_return;
    }
    m_selectedText = co_await primarySelection();
    if (m_selectedText.isEmpty()) {
        // GTK 4.24 withdraws some selections. With the extension, `mayHideSelection` knows.
        m_isUnreported = isUnknown(frontmost);
        if (m_isUnreported)
            co_await askToCopy(frontmost, shortWait);
    } else if (!mayBeGone) {
        co_await copySelected(frontmost);
    } else if (mayMoveToLineStart(frontmost)) {
        if (frontmost.pasteKeys == PasteKeys::controlV && co_await showsSelection(frontmost, m_selectedText))
            co_await copySelected(frontmost);
    } else if (!co_await askToCopy(frontmost, shortWait)) {
        m_primarySelections.forget(frontmost.window);
    }
}

Task<> WaylandPasteboard::copySelected(Application frontmost)
{
    if (!canBeAsked(frontmost))
        co_return handOver(m_selectedText);
    m_isUnreported = true;
    m_refusingWindow = frontmost.window;
    co_await askToCopy(frontmost, longWait);
}

bool WaylandPasteboard::mayBeDeselected(const Application& application)
{
    return UserActivity::shared().isDeselected(application.window) ||
           m_primarySelections.mayBeGone(std::max(lastTouched(application, true), m_lastPaste));
}

Task<bool> WaylandPasteboard::showsSelection(Application editor, QString expected)
{
    if (hasKdeEditor(editor))
        co_return co_await selectionCheck().isAnythingSelectedInKdeEditor();
    co_return co_await (expected.isEmpty() ? selectionCheck().isAnythingSelected()
                                           : selectionCheck().isStillSelected(std::move(expected)));
}

Task<bool> WaylandPasteboard::askToCopy(Application frontmost, std::chrono::milliseconds limit)
{
    const int before = changeCount();
    m_askedWindow = frontmost.window;
    m_lastAsked = std::chrono::steady_clock::time_point::max() - 1min; // until the program has answered
    const auto atEnd = qScopeGuard([this] { m_lastAsked = std::chrono::steady_clock::now(); });
    if (!co_await pressCopy(frontmost.window, copyKeys(frontmost)))
        co_return false;
    // A Wayland program doesn't say whether it has handled the key.
    if (changeCount() != before || co_await happened(this, &Pasteboard::changed, limit))
        co_return true;
    if (!hasCells(frontmost))
        start(undoLateCopy(frontmost, m_selectedText, m_userCopy), "restoring the clipboard after a late copy");
    co_return false;
}

Task<> WaylandPasteboard::undoLateCopy(Application application, QString selected, Contents userCopy)
{
    constexpr auto expected = 450ms; // until then, the caller of `copyFrom` may still be waiting
    const auto since = std::chrono::steady_clock::now();
    const int before = changeCount();
    co_await sleepFor(expected);
    if (changeCount() == before && selected.isEmpty())
        m_primarySelections.forget(application.window);
    if (changeCount() == before && !co_await happened(this, &Pasteboard::changed, 3s))
        co_return;
    const auto borrowed = co_await borrow();
    if (lastOffered() > since) // the caller has restored the clipboard
        co_return;
    const bool mayBeByUser = std::max({X11Keyboard::shared().lastKey(), UserActivity::shared().lastKey(),
                                       lastTouched(application, true)}) > since;
    const bool isSelected = selected.isEmpty() || (co_await copiedText()).text == selected;
    if (!mayBeByUser && isSelected && changeCount() == before + 1)
        co_await copyForUser(std::move(userCopy));
}

Task<std::optional<QString>> WaylandPasteboard::selectedAfterSteps(QList<xcb_keysym_t> directions, QString before)
{
    int seen = m_selectionCount;
    std::optional<QString> selected;
    if (!co_await pressAndRelease(QList<xcb_keysym_t>{XKB_KEY_Shift_L} + directions))
        co_return selected;
    constexpr auto patience = 300ms;
    const auto end = std::chrono::steady_clock::now() + patience;
    while (!selected || selected == before) {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
        if (m_selectionCount == seen &&
            (left <= 0ms || !co_await happened(this, &WaylandPasteboard::newSelection, left)))
            break;
        seen = m_selectionCount;
        selected = co_await primarySelection();
    }
    co_return selected;
}

Task<Selection> WaylandPasteboard::copiedSelection(Application frontmost)
{
    m_refusingWindow = 0;
    const Selection selection = co_await LinuxPasteboard::copiedSelection(frontmost);
    if (hasCells(frontmost) || isWriter(frontmost))
        co_return selection;
    const QString& text = selection.text;
    if (m_isUnreported && (!mayMoveToLineStart(frontmost) || co_await selectionCheck().isSelection(text)))
        m_selectedText = text;
    else if (m_isUnreported)
        m_primarySelections.forget(frontmost.window);
    // If nothing is selected, many editors copy the caret's line.
    const bool mayBeLine = frontmost.kind == ApplicationKind::editor || isUnknown(frontmost) || !text.contains(u'\n');
    m_wasSelectionCopied = !text.isEmpty() && (!mayBeLine || text.trimmed() == m_selectedText.trimmed());
    co_return m_wasSelectionCopied ? selection : Selection();
}

std::chrono::steady_clock::time_point WaylandPasteboard::lastTouched(const Application& application, bool isSelected)
{
    if (isSelected || hasCells(application))
        return std::max({m_primarySelections.lastSelected(), KeyWatcher::shared().lastTyped(),
                         KeyWatcher::shared().lastMoveIn(application),
                         LinuxPasteboard::lastTouched(application, isSelected)}); // for X11 windows in Plasma
    const auto reported = m_primarySelections.newest() == application.window ? m_primarySelections.lastSelected()
                                                                             : std::chrono::steady_clock::time_point();
    return std::max(reported, UserActivity::shared().lastPossibleSelection(application.window));
}

bool WaylandPasteboard::mayHaveUncopiedSelection(const Application& application)
{
    return application.window && application.window == m_refusingWindow;
}

bool WaylandPasteboard::canPaste() const
{
    return PortalKeys::shared().isAllowed();
}

Task<bool> WaylandPasteboard::pasteInto(Application frontmost, std::function<void()> sent)
{
    // If the user still held keys, they would be combined with Quorin's. If they've begun to dictate, they want to see
    // their own window.
    co_await UserActivity::shared().modifiersReleased();
    if (KeyWatcher::shared().isHoldKeyDown())
        co_return false;
    // Almost all programs also paste with Shift+Insert, which is the same key in every keyboard layout.
    if (isUnknown(frontmost) && m_wasSelectionCopied)
        frontmost.pasteKeys = PasteKeys::pasteKey;
    else if (frontmost.pasteKeys == PasteKeys::controlV)
        frontmost.pasteKeys = PasteKeys::shiftInsert;
    const quint32 window = frontmost.window;
    const bool isEditor = frontmost.kind == ApplicationKind::editor;
    m_isPasting = true;
    const bool wasPasted = co_await LinuxPasteboard::pasteInto(std::move(frontmost), std::move(sent));
    m_isPasting = false;
    m_lastPaste = std::chrono::steady_clock::now();
    m_refusingWindow = 0;
    if (wasPasted)
        m_lastReplacements[window] = m_lastPaste;
    if (wasPasted &&
        (isEditor || m_primarySelections.newest() != window)) // the new text has replaced the selected text
        m_primarySelections.forget(window);
    co_return wasPasted;
}

bool WaylandPasteboard::receivesKeys(const Application& frontmost)
{
    // A password prompt may have become active.
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const bool isInFront = !frontmost.window || (front && front->window == frontmost.window);
    return canPaste() && isInFront && !ShellWindows::shared().isShellAsking();
}

bool WaylandPasteboard::pastesPrimarySelection(const Application& frontmost) const
{
    // An unknown program may be a terminal. But some programs then drop their own selection, which the text should
    // replace.
    return LinuxPasteboard::pastesPrimarySelection(frontmost) || (isUnknown(frontmost) && !m_wasSelectionCopied);
}

Task<bool> WaylandPasteboard::pressAndRelease(QList<xcb_keysym_t> keys)
{
    static const QHash<xcb_keysym_t, quint32> codes{
        {XKB_KEY_Control_L, KEY_LEFTCTRL}, {XKB_KEY_Shift_L, KEY_LEFTSHIFT}, {XKB_KEY_Insert, KEY_INSERT},
        {XKB_KEY_Escape, KEY_ESC},         {XKB_KEY_Left, KEY_LEFT},         {XKB_KEY_Right, KEY_RIGHT},
        {XKB_KEY_Home, KEY_HOME},          {XKB_KEY_XF86Copy, KEY_COPY},     {XKB_KEY_XF86Paste, KEY_PASTE}};
    QList<quint32> pressed;
    for (const xcb_keysym_t key : keys)
        pressed << codes.value(key);
    co_return co_await PortalKeys::shared().pressAndRelease(pressed, !m_isPasting);
}

Task<> WaylandPasteboard::untilPasteArrived()
{
    // The portal's keys arrive later than a window that the shell activates.
    constexpr auto patience = 300ms;
    for (auto waited = 0ms; !wasRead() && waited < patience; waited += 5ms)
        co_await sleepFor(5ms);
    // KRunner and Plasma's launcher read each new copy immediately, and don't read it again when they paste it.
    if (!wasRead() && ShellWindows::shared().front().value_or(ShellWindows::Window()).isLauncher)
        assumeRead();
    // So do the fields of Qt Quick, which many of KDE's programs have, but they always insert the text.
    const Application front = Workspace::shared().frontmostApplication().value_or(Application());
    const bool isPlasma = session() == Session::plasma; // GNOME doesn't know whether that's a text field
    if (!wasRead() && isBuiltOnQtQuick(front) && (!isPlasma || co_await ShellWindows::isInTextField()))
        assumeRead(!isPlasma);
}
