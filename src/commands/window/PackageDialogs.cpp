/*
 * Runs the import and export of command packages as coroutines: ask for a path, do the file work
 * on a worker, then report. A cancelled dialog ends the task without a message. The store is used
 * outside the worker, which gets its own copies of the path and the package.
 */
#include "commands/window/PackageDialogs.h"

#include "base/Error.h"
#include "commands/CustomCommandManager.h"
#include "ui/windows/Alert.h"
#include "ui/windows/QuestionWindow.h"

#include <QFileDialog>

using namespace Qt::StringLiterals;

namespace {
/// Returns an empty string if the user cancels.
Task<QString> askForPath(QString title, QFileDialog::AcceptMode mode, QWidget* window)
{
    auto* dialog =
        new QFileDialog(window, title, QDir::homePath(), qtTrId("customCommands.packages") + u" (*.quorcommands)"_s);
    dialog->setAcceptMode(mode);
    if (mode == QFileDialog::AcceptSave) {
        dialog->setDefaultSuffix(u"quorcommands"_s);
        dialog->selectFile(u"my-commands.quorcommands"_s);
    } else {
        dialog->setFileMode(QFileDialog::ExistingFile);
    }
    // Shared with the connection below, so the string lives as long as either side needs it. It
    // stays empty unless the dialog reports a selected file.
    const auto path = std::make_shared<QString>();
    QObject::connect(dialog, &QFileDialog::fileSelected, [path](const QString& selected) { *path = selected; });
    co_await showUntilClosed(dialog, {});
    co_return *path;
}
} // namespace

Task<> PackageDialogs::importCommands(CustomCommandManager* store, QWidget* window)
{
    const QString path = co_await askForPath(qtTrId("customCommands.importCommands"), QFileDialog::AcceptOpen, window);
    if (path.isEmpty())
        co_return;
    try {
        const CommandExportPackage package = co_await onWorker([path] { return readImportPackage(path); });
        const int count = store->importCommands(package);
        // If a package has 5 commands and 3 are imported, the message gives the count 3 and adds
        // the note about skipped commands.
        co_await tell(qtTrId("customCommands.importSuccess", count),
                      count < package.commands.size() ? qtTrId("customCommands.importSkipped") : QString(), window);
    } catch (const Error& error) {
        // C++ doesn't allow co_await in a catch block, so the warning runs as a task of its own.
        start(warn(qtTrId("customCommands.importFailed"), error.message(), window), "reporting a failed import");
    }
}

Task<> PackageDialogs::exportCommands(const CustomCommandManager* store, QWidget* window)
{
    const QString path = co_await askForPath(qtTrId("customCommands.exportCommands"), QFileDialog::AcceptSave, window);
    if (path.isEmpty())
        co_return;
    try {
        // The package is made while the lambda is being created, before the worker starts, so the
        // worker doesn't touch the store.
        co_await onWorker([path, package = store->exportAllCommands()] { writeExportPackage(package, path); });
    } catch (const Error& error) {
        start(warn(qtTrId("customCommands.exportFailed"), error.message(), window), "reporting a failed export");
    }
}
