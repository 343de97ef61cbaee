#include "quickactions/readme/ProjectDirectory.h"

#include "base/Files.h"
#include "platform/Workspace.h"
#include "ui/windows/FolderChooser.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// Returns the path in the window's title, which each editor puts in a different place. Empty if there's no absolute
/// path there.
QString pathInTitle(const Application& editor)
{
    const QString identifier = editor.bundleIdentifier.toLower();
    const QString name = editor.name.toLower();
    const QString title = Workspace::shared().windowTitle(editor);

    static const QRegularExpression codeIdentifiers(u"vscode|vscodium"_s);
    static const QRegularExpression codeNames(u"^(cursor|windsurf|code)$"_s);
    static const QRegularExpression jetBrainsIdentifiers(u"jetbrains|android-studio"_s);
    static const QRegularExpression jetBrainsNames(u"intellij|pycharm|android studio"_s);
    // The name of a module may follow in its own brackets: "shop [~/shop] – Cart.java [core]".
    static const QRegularExpression inBrackets(uR"(\[(.*?)\](?: [–-] |[^\]]*$))"_s);
    QString path;
    if (identifier.contains(codeIdentifiers) || name.contains(codeNames))
        path = title.contains(u" - ") ? title.section(u" - "_s, -1).trimmed() : QString();
    else if (identifier.contains(jetBrainsIdentifiers) || name.contains(jetBrainsNames))
        path = inBrackets.match(title).captured(1);
    path = path == u"~" ? QDir::homePath() : expandHome(path);
    return path.startsWith(u'/') ? QDir::cleanPath(path) : QString();
}

} // namespace

Task<std::optional<QString>> getProjectDirectory(std::optional<Application> editor, std::stop_token stop)
{
    const QString path = editor ? pathInTitle(*editor) : QString();
    if (path.isEmpty())
        co_return co_await chooseFolder(qtTrId("readme.chooseFolder.title"), qtTrId("readme.chooseFolder.button"),
                                        stop);
    const QFileInfo named(path);
    if (!named.exists())
        co_return std::nullopt;
    co_return named.isDir() ? path : named.path();
}
