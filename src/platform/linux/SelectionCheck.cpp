#include "platform/linux/SelectionCheck.h"

#include "base/Files.h"
#include "base/text/Text.h"
#include "platform/Application.h"
#include "platform/linux/Session.h"

#include <algorithm>
#include <QDir>
#include <xkbcommon/xkbcommon-keysyms.h>

using namespace Qt::StringLiterals;

namespace {
constexpr QByteArrayView kdeEditor = "TextEditor.so";
constexpr QByteArrayView tk = "libtk8";

/// Whether the selection has grown or shrunk by one character, at either end.
bool isOneStepFrom(QStringView selected, QStringView stepped)
{
    const QStringView shorter =
        std::min(selected, stepped, [](auto one, auto other) { return one.size() < other.size(); });
    const QStringView longer = shorter.data() == selected.data() ? stepped : selected;
    if (longer.startsWith(shorter))
        return characterCount(longer.sliced(shorter.size())) == 1;
    return longer.endsWith(shorter) && characterCount(longer.chopped(shorter.size())) == 1;
}

/// The devices that programs in the application's terminals use. If one can't be found, it doesn't exist.
QFileInfoList terminalsIn(const Application& application)
{
    const QString process = u"/proc/%1"_s.arg(application.processId);
    QFileInfoList terminals;
    for (const QFileInfo& file : QDir(process + "/fd"_L1).entryInfoList(QDir::Files | QDir::System)) {
        if (!file.symLinkTarget().endsWith("/ptmx"_L1))
            continue;
        const QByteArray content = readFileIfPossible(process + "/fdinfo/"_L1 + file.fileName());
        const QByteArray number = content.sliced(content.lastIndexOf(':') + 1).trimmed();
        terminals << QFileInfo(process + "/root/dev/pts/"_L1 + QLatin1String(number));
    }
    return terminals;
}

/// Whether the application has loaded a file whose path contains one of these names.
bool usesFile(const Application& application, std::initializer_list<QByteArrayView> names)
{
    const QByteArray files = readFileIfPossible(u"/proc/%1/maps"_s.arg(application.processId));
    return std::ranges::any_of(names, [&](QByteArrayView name) { return files.contains(name); });
}
} // namespace

bool hasKdeEditor(const Application& application)
{
    return usesFile(application, {kdeEditor});
}

bool reportsSelections(const Application& editor)
{
    if (session() != Session::x11) // GNOME doesn't pass on what GTK's editors select in response to keys
        return hasKdeEditor(editor);
    // Simple text editors have the same text field as other GTK and Qt programs, but many editors for code have their
    // own.
    return editor.bundleIdentifier == u"org.geany.Geany" || editor.bundleIdentifier == u"bluefish" ||
           usesFile(editor, {kdeEditor, "scintilla", tk, "libgtksourceview", "libwx_gtk"}) ||
           (editor.kind == ApplicationKind::other && usesFile(editor, {"libgtk-", "libQt5Widgets", "libQt6Widgets"}));
}

bool reportsOnlyFirstSelection(quint32 processId)
{
    return usesFile({.processId = processId}, {tk});
}

bool isBuiltOnChromium(const Application& application)
{
    return usesFile(application, {"icudtl.dat", "WebEngineCore.so"}); // Debian's WebEngine has no such data
}

bool isBuiltOnFirefox(const Application& application)
{
    return usesFile(application, {"/libxul.so"});
}

bool isBuiltOnQtQuick(const Application& application)
{
    return usesFile(application, {"/qml/"}); // Plasma's theme loads Qt Quick itself into every Qt program
}

bool hasTerminal(const Application& application)
{
    return !terminalsIn(application).isEmpty();
}

bool mayUseTerminal(const Application& application)
{
    return std::ranges::any_of(terminalsIn(application), [](const QFileInfo& terminal) {
        return !terminal.exists() ||
               terminal.lastRead() > terminal.metadataChangeTime(); // the latter is when the terminal was opened
    });
}

std::shared_ptr<void> SelectionCheck::beginSteps()
{
    m_isStepping = true;
    return {nullptr, [this](void*) {
                m_isStepping = false;
                m_lastCheckEnd = std::chrono::steady_clock::now();
            }};
}

bool SelectionCheck::isStepping() const
{
    constexpr auto late = 300ms; // Geany reports its selection again after this time
    return m_isStepping || std::chrono::steady_clock::now() < m_lastCheckEnd + late;
}

Task<bool> SelectionCheck::isStillSelected(QString text)
{
    const auto end = beginSteps();
    const std::optional<QString> stepped = co_await m_step({XKB_KEY_Left}, text);
    const std::optional<QString> back = co_await m_step({XKB_KEY_Right}, stepped.value_or(text));
    if (stepped && *stepped != text)
        co_return isOneStepFrom(text, *stepped);
    // Either the caret is at the start of the text, or the selection was a single character and the step has removed
    // it.
    if (!back || *back == text)
        co_return back.has_value();
    co_await m_step({XKB_KEY_Left}, *back);
    co_return isOneStepFrom(text, *back);
}

Task<bool> SelectionCheck::isAnythingSelected()
{
    const auto end = beginSteps();
    // If nothing is selected, the first step selects a character, and the second one nothing.
    std::optional<QString> stepped = co_await m_step({XKB_KEY_Left}, {});
    std::optional<QString> back = co_await m_step({XKB_KEY_Right}, stepped.value_or(QString()));
    if (!stepped && back) // the caret is at the start of the text
        stepped = std::exchange(back, co_await m_step({XKB_KEY_Left}, *back));
    co_return (stepped && back && isOneStepFrom(*back, *stepped));
}

Task<bool> SelectionCheck::isAnythingSelectedInKdeEditor()
{
    const auto end = beginSteps();
    const std::optional<QString> selected = co_await m_step({XKB_KEY_Left, XKB_KEY_Right}, {});
    if (!selected)
        co_return false;
    // If the caret was at the start of the text, only the second key has moved it.
    const std::optional<QString> stepped = co_await m_step({XKB_KEY_Left}, *selected);
    if (!stepped)
        co_return false;
    if (*stepped == *selected) { // the caret is in a search field, which reports a selection after each key
        co_await m_step({XKB_KEY_Right}, *stepped);
        co_return false;
    }
    if (stepped->size() > selected->size()) { // the caret is before the selection
        const std::optional<QString> further = co_await m_step({XKB_KEY_Left}, *stepped);
        if (!further || *further == *stepped)
            co_return true;
        co_await m_step({XKB_KEY_Right}, *further);
    }
    co_await m_step({XKB_KEY_Right}, *stepped);
    co_return true;
}

Task<bool> SelectionCheck::isSelection(QString copied)
{
    const bool isWholeLine = copied.endsWith(u'\n') && copied.count(u'\n') == 1;
    co_return !isWholeLine || co_await isStillSelected(std::move(copied));
}
