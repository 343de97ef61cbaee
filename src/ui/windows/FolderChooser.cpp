/*
 * Shows a folder dialog and waits as a coroutine until it closes, whether by a choice, a cancel or
 * the stop token.
 */
#include "ui/windows/FolderChooser.h"

#include "ui/windows/QuestionWindow.h"

#include <QFileDialog>

Task<std::optional<QString>> chooseFolder(QString title, QString button, std::stop_token stop)
{
    auto* dialog = new QFileDialog(nullptr, title, QDir::homePath());
    dialog->setFileMode(QFileDialog::Directory);
    dialog->setOptions(QFileDialog::ShowDirsOnly | QFileDialog::ReadOnly);
    dialog->setLabelText(QFileDialog::Accept, button);
    // Kept outside the dialog, which may be gone after the wait. It stays empty unless a folder is
    // selected.
    const auto folder = std::make_shared<std::optional<QString>>();
    QObject::connect(dialog, &QFileDialog::fileSelected, [folder](const QString& selected) { *folder = selected; });
    co_await showUntilClosed(dialog, stop);
    co_return *folder;
}
