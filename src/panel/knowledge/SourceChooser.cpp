#include "panel/knowledge/SourceChooser.h"

#include "base/TextFiles.h"
#include "ui/windows/QuestionWindow.h"

#include <algorithm>
#include <QDialogButtonBox>
#include <QFileDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QTreeView>

using namespace Qt::StringLiterals;

namespace {

/// Uses Qt's own dialog, because a desktop's dialog lets users choose either files or folders, but not both.
class SourceChooser : public QFileDialog
{
public:
    explicit SourceChooser(QWidget* parent) : QFileDialog(parent->window())
    {
        setOptions(DontUseNativeDialog | HideNameFilterDetails | ReadOnly);
        setWindowTitle(qtTrId("rag.selectSource"));
        setLabelText(Accept, qtTrId("rag.addButton"));
        setFileMode(ExistingFiles);
        setDirectory(QDir::home());
        resize(760, 480);
        QStringList patterns;
        for (const QStringView extension : TextFiles::extensions)
            patterns << u"*."_s + extension.toString();
        setNameFilters(
            {u"%1 (%2)"_s.arg(qtTrId("rag.textFiles"), patterns.join(u' ')), u"%1 (*)"_s.arg(qtTrId("rag.allFiles"))});
        // When a folder is selected, QFileDialog renames the button to "Open".
        const auto nameButton = [this] {
            findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Open)->setText(qtTrId("rag.addButton"));
        };
        connect(findChild<QLineEdit*>(), &QLineEdit::textChanged, this, nameButton);
        connect(findChild<QTreeView*>()->selectionModel(), &QItemSelectionModel::selectionChanged, this, nameButton);
    }

    /// Accepts a selected folder, which QFileDialog would open instead. Double-clicking still opens it.
    void accept() override
    {
        if (std::ranges::all_of(selectedFiles(), qOverload<const QString&>(&QFileInfo::exists)))
            QDialog::accept();
        else
            QFileDialog::accept(); // says which file doesn't exist
    }
};

} // namespace

Task<QStringList> chooseSources(QWidget* parent)
{
    const QPointer dialog = new SourceChooser(parent);
    const auto selectedPaths = std::make_shared<QStringList>();
    QObject::connect(dialog, &QDialog::accepted, dialog,
                     [dialog, selectedPaths] { *selectedPaths = dialog->selectedFiles(); });
    co_await showUntilClosed(dialog.data(), {});
    co_return *selectedPaths;
}
