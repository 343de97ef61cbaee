#include "platform/linux/wayland/WaylandPasteboard.h"

#include "base/text/Text.h"
#include "platform/KeyWatcher.h"
#include "platform/linux/wayland/PortalKeys.h"
#include "platform/linux/wayland/SharedCopy.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/UserActivity.h"
#include "platform/linux/x11/X11Ping.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <linux/input-event-codes.h>
#include <QFile>
#include <QScopeGuard>
#include <xkbcommon/xkbcommon-keysyms.h>

using namespace Qt::StringLiterals;

namespace {
const QString plainText = u"text/plain"_s;
const QString hint = QLatin1String(secretHint);

/// By whatever name a text is offered, the best first.
const QStringList textFormats{u"text/plain;charset=utf-8"_s, u"UTF8_STRING"_s, plainText, u"STRING"_s, u"TEXT"_s};

QStringList text(const QStringList& offered)
{
    const auto best =
        std::ranges::find_if(textFormats, [&](const QString& format) { return offered.contains(format); });
    return best == textFormats.end() ? QStringList() : QStringList{*best};
}

QStringList textAndHint(const QStringList& offered)
{
    return text(offered) + (offered.contains(hint) ? QStringList{hint} : QStringList());
}

/// Spreadsheets mark several cells, but never the one that the cursor is in.
bool hasCells(const Application& application)
{
    static constexpr QStringView names[] = {u"libreoffice-calc", u"gnumeric", u"calligrasheets"};
    return std::ranges::any_of(names, [&](QStringView name) {
        return application.nativeIdentifier.endsWith(name, Qt::CaseInsensitive); // "org.kde.calligrasheets"
    });
}

/// Whether it may copy the caret's line when nothing is selected, and put the caret at its start. KDE's editor does,
/// and many programs have it inside.
bool mayMoveToLineStart(const Application& application)
{
    QFile libraries(u"/proc/%1/maps"_s.arg(application.processId));
    return application.kind == ApplicationKind::editor ||
           (libraries.open(QFile::ReadOnly) && libraries.readAll().contains("TextEditor.so"));
}

/// Whether a selection has grown or shrunk by one character, at either end.
bool isOneStepFrom(QStringView selected, QStringView stepped)
{
    const QStringView shorter =
        std::min(selected, stepped, [](auto one, auto other) { return one.size() < other.size(); });
    const QStringView longer = shorter.data() == selected.data() ? stepped : selected;
    if (longer.startsWith(shorter))
        return characterCount(longer.sliced(shorter.size())) == 1;
    return longer.endsWith(shorter) && characterCount(longer.chopped(shorter.size())) == 1;
}

/// GNOME's extension isn't there to tell which program this is.
bool isUnknown(const Application& application)
{
    return application.window && application.bundleIdentifier.isEmpty();
}
} // namespace

WaylandPasteboard::WaylandPasteboard(X11Keyboard& keyboard) : LinuxPasteboard(keyboard)
{
    connect(&KeyWatcher::shared(), &KeyWatcher::changed, this,
            [this](HeldKeys keys) { m_isChordHeld = keys != HeldKeys(); });
    m_letGo.setSingleShot(true);
    m_letGo.setInterval(300ms);
    m_letGo.callOnTimeout(this, [this] {
        m_mark.settled = std::chrono::steady_clock::now();
        KeyWatcher::shared().lastTyped(); // some desktops only tell what came first since that was asked
    });
    QClipboard* const clipboard = QGuiApplication::clipboard();
    connect(clipboard, &QClipboard::selectionChanged, this, [this, clipboard] {
        m_isMarkOffered = m_isPasting && clipboard->ownsSelection();
        if (SharedCopy::isToldByX11())
            noteMark();
    });
    if (SharedCopy::isToldByX11())
        return;
    start(SharedCopy::watch("PRIMARY", [this] { noteMark(); }), "watching marks");
    start(SharedCopy::watch("CLIPBOARD", [this] { noteChange(std::exchange(m_isOwnNext, false)); }), "watching copies");
}

void WaylandPasteboard::noteMark()
{
    ++m_markCount;
    Q_EMIT marked();
    if (m_isStepping)
        return;
    // Only in the window in front can something be marked. While that isn't an X11 window, Plasma doesn't tell of
    // Quorin's offer, but the user may mark something else.
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const bool isOffered =
        m_isMarkOffered && (SharedCopy::isToldByX11() || (front && front->window < ShellWindows::noNumber));
    m_mark = {.window = front && !isOffered ? front->window : 0, .made = std::chrono::steady_clock::now()};
    m_letGo.start();
}

bool WaylandPasteboard::isNews(bool isOwn)
{
    return SharedCopy::isToldByX11() && LinuxPasteboard::isNews(isOwn);
}

Task<> WaylandPasteboard::untilKnown(bool isOwn)
{
    // Keys would come before the desktop has told its own programs, and paste what was copied earlier.
    constexpr auto patience = 300ms;
    if (isOwn)
        PortalKeys::shared().prepare(); // for the paste
    if (SharedCopy::isToldByX11()) {
        // GNOME reads each new copy once it is known, to have it when its program ends.
        for (auto waited = 0ms; !isRead() && waited < patience; waited += 2ms)
            co_await sleepFor(2ms);
        co_return;
    }
    m_isOwnNext = isOwn;
    if (isRead() || !co_await happened(this, &Pasteboard::changed, patience))
        noteChange(std::exchange(m_isOwnNext, false));
    // Clipboard managers read it now, and aren't to be taken for the program that pastes.
    do {
        co_await sleepFor(5ms);
    } while (lastRead() + 10ms > std::chrono::steady_clock::now());
}

Task<CopiedText> WaylandPasteboard::copiedText()
{
    const auto copy = (co_await SharedCopy::read("CLIPBOARD", textAndHint)).value_or(SharedCopy::Formats());
    CopiedText copied;
    for (const auto& [format, data] : copy.asKeyValueRange()) {
        if (format == hint)
            copied.isSecret = data.isEmpty() || data == "secret"; // one that can't be read is taken at its worst
        else
            copied.text = QString::fromUtf8(data);
    }
    // Plasma passes an X11 program's copy on without the hint.
    if (!copied.isSecret && !SharedCopy::isToldByX11()) {
        const CopiedText ofX11 = co_await LinuxPasteboard::copiedText();
        copied.isSecret = ofX11.isSecret && ofX11.text == copied.text;
    }
    co_return copied;
}

Task<std::optional<Pasteboard::Contents>> WaylandPasteboard::contents()
{
    std::optional<Contents> contents = co_await read("CLIPBOARD");
    if (contents)
        contents->removeIf([](const auto& part) { return !isWorthKeeping(part.key(), {}); });
    co_return contents;
}

Task<std::shared_ptr<const QMimeData>> WaylandPasteboard::newestCopy()
{
    const std::optional<Contents> contents = co_await read("CLIPBOARD");
    if (!contents)
        co_return {};
    const auto copy = std::make_shared<QMimeData>();
    for (const auto& [format, data] : contents->asKeyValueRange())
        copy->setData(format, data);
    co_return copy;
}

Task<std::optional<Pasteboard::Contents>> WaylandPasteboard::read(const char* selection)
{
    std::optional<Contents> contents = co_await SharedCopy::read(selection, [](const QStringList& offered) {
        QStringList chosen = text(offered);
        for (const QString& format : offered) {
            const bool isData = format.contains(u'/') && !format.startsWith(plainText);
            if (format == hint || (isData && (isMarkOfLibreOffice(format) || isWorthKeeping(format, offered))))
                chosen << format;
        }
        return chosen;
    });
    for (const QString& format : textFormats) {
        if (contents && contents->contains(format))
            contents->insert(plainText, contents->take(format));
    }
    co_return contents;
}

Task<> WaylandPasteboard::copyFrom(Application frontmost)
{
    m_selected.clear();
    m_isSelected = false;
    if (hasCells(frontmost))
        co_return co_await askToCopy(frontmost);
    if (m_mark.window != frontmost.window)
        co_return;
    const Contents marked = (co_await read("PRIMARY")).value_or(Contents());
    m_selected = QString::fromUtf8(marked.value(plainText));
    if (m_selected.isEmpty())
        co_return;
    // After a later key, click, or paste, the program may no longer show the mark, so it is asked. A terminal isn't:
    // any key may be for the program that runs in it.
    const bool isTouched = std::max(lastTouched(frontmost, true), m_pasted) > std::max(m_mark.made, m_mark.settled);
    if (frontmost.kind == ApplicationKind::terminal || !isTouched)
        co_await copyForUser(marked);
    else if (!mayMoveToLineStart(frontmost))
        co_await askToCopy(frontmost);
    else if (frontmost.pasteKeys == PasteKeys::controlV && co_await isStillSelected())
        co_await copyForUser(marked);
}

Task<> WaylandPasteboard::askToCopy(Application frontmost)
{
    if (co_await strike({XKB_KEY_Control_L, XKB_KEY_Insert}))
        co_await untilCaughtUp(frontmost.window);
}

Task<bool> WaylandPasteboard::isStillSelected()
{
    m_isStepping = true;
    const auto end = qScopeGuard([this] { m_isStepping = false; });
    const std::optional<QString> stepped = co_await markAfterStep(XKB_KEY_Left);
    const std::optional<QString> back = co_await markAfterStep(XKB_KEY_Right);
    if (stepped)
        co_return isOneStepFrom(m_selected, *stepped);
    // The caret is at the start of the text, or the step has left nothing of a single character.
    if (!back || *back == m_selected)
        co_return back.has_value();
    co_await markAfterStep(XKB_KEY_Left);
    co_return isOneStepFrom(m_selected, *back);
}

Task<std::optional<QString>> WaylandPasteboard::markAfterStep(xcb_keysym_t direction)
{
    constexpr auto patience = 300ms;
    const int before = m_markCount;
    if (!co_await strike({XKB_KEY_Shift_L, direction}) ||
        (m_markCount == before && !co_await happened(this, &WaylandPasteboard::marked, patience)))
        co_return std::nullopt;
    co_return QString::fromUtf8((co_await read("PRIMARY")).value_or(Contents()).value(plainText));
}

Task<QString> WaylandPasteboard::selectedText(Application frontmost)
{
    const QString text = co_await LinuxPasteboard::selectedText(frontmost);
    if (hasCells(frontmost))
        co_return text;
    // Where nothing is selected, many editors copy the caret's line.
    const bool mayBeLine = frontmost.kind == ApplicationKind::editor || isUnknown(frontmost) || !text.contains(u'\n');
    m_isSelected = !text.isEmpty() && (!mayBeLine || text.trimmed() == m_selected.trimmed());
    co_return m_isSelected ? text : QString();
}

std::chrono::steady_clock::time_point WaylandPasteboard::lastTouched(const Application& application, bool isSelected)
{
    if (isSelected || hasCells(application))
        return std::max({m_mark.made, KeyWatcher::shared().lastTyped(),
                         UserActivity::shared().lastClicked(application.window),
                         LinuxPasteboard::lastTouched(application, isSelected)}); // Plasma tells of X11 windows there
    // What is selected anew is marked.
    return m_mark.window == application.window ? m_mark.made : std::chrono::steady_clock::time_point();
}

bool WaylandPasteboard::canPaste() const
{
    return PortalKeys::shared().isAllowed();
}

Task<bool> WaylandPasteboard::pasteInto(Application frontmost, std::function<void()> sent)
{
    // Held keys join in, and the user may have gone elsewhere by the time when they let go.
    co_await chordLeft();
    // Nearly all programs paste by Shift+Insert, too, which is the same key in every layout.
    if (frontmost.pasteKeys == PasteKeys::controlV)
        frontmost.pasteKeys = PasteKeys::shiftInsert;
    const quint32 window = frontmost.window;
    const bool isEditor = frontmost.kind == ApplicationKind::editor;
    m_isPasting = true;
    const bool isTaken = co_await LinuxPasteboard::pasteInto(std::move(frontmost), std::move(sent));
    m_isPasting = false;
    m_pasted = std::chrono::steady_clock::now();
    if (isTaken && isEditor && m_mark.window == window) // the text has taken its place
        m_mark = {};
    co_return isTaken;
}

bool WaylandPasteboard::getsKeys(const Application& frontmost)
{
    // A prompt for a password may have come to the front.
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const bool isInFront = !frontmost.window || (front && front->window == frontmost.window);
    // Some programs give up their selection for a new mark, and terminals paste nothing else.
    return canPaste() && isInFront && !ShellWindows::shared().isShellAsking() &&
           !(isUnknown(frontmost) && m_isSelected);
}

bool WaylandPasteboard::pastesMark(const Application& frontmost) const
{
    return LinuxPasteboard::pastesMark(frontmost) || isUnknown(frontmost);
}

Task<bool> WaylandPasteboard::strike(QList<xcb_keysym_t> keys)
{
    static const QHash<xcb_keysym_t, quint32> codes{{XKB_KEY_Control_L, KEY_LEFTCTRL}, {XKB_KEY_Shift_L, KEY_LEFTSHIFT},
                                                    {XKB_KEY_Insert, KEY_INSERT},      {XKB_KEY_Escape, KEY_ESC},
                                                    {XKB_KEY_Left, KEY_LEFT},          {XKB_KEY_Right, KEY_RIGHT}};
    QList<quint32> pressed;
    for (const xcb_keysym_t key : keys)
        pressed << codes.value(key);
    co_await chordLeft();
    co_return co_await PortalKeys::shared().strike(pressed);
}

Task<> WaylandPasteboard::untilArrived()
{
    // The portal passes them on later than the shell brings another window to the front.
    constexpr auto patience = 300ms;
    for (auto waited = 0ms; !isRead() && waited < patience; waited += 5ms)
        co_await sleepFor(5ms);
}

Task<> WaylandPasteboard::chordLeft()
{
    while (m_isChordHeld && co_await happened(&KeyWatcher::shared(), &KeyWatcher::changed, 1min)) {
    }
}
