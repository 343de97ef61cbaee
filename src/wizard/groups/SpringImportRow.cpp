/*
 * Lets the user choose a zip archive with a Spring project, parses it asynchronously, and shows
 * its file name and a summary. The path goes from the file dialog to importArchive() and, if
 * parsing succeeds, on to setProject(). Importing, clearing and loading a request all end in
 * setProject(), which keeps the stored project, the widgets and the listeners of buildToolChanged
 * in step.
 */
#include "wizard/groups/SpringImportRow.h"

#include "codegen/spring/SpringInitializerParser.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/layout/Arrangement.h"
#include "ui/windows/Alert.h"

#include <QFileDialog>
#include <QLineEdit>
#include <QPointer>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

SpringImportRow::SpringImportRow() : m_fileName(new QLineEdit), m_summary(new Label({}, Theme::Text::caption))
{
    m_fileName->setReadOnly(true);
    m_fileName->setPlaceholderText(qtTrId("codeGen.springInitPlaceholder"));
    auto* import = new Button(qtTrId("codeGen.importButton"));
    auto* clear = new Button(qtTrId("codeGen.clearButton"));
    m_clearButton = clear;
    QWidget* const chooser = Arrangement::row({m_fileName, import, clear}, Theme::step * 2);
    addField(qtTrId("codeGen.springInitializer"), chooser)->layout()->addWidget(m_summary);

    connect(import, &Button::clicked, this, &SpringImportRow::browse);
    connect(clear, &Button::clicked, this, [this] { setProject({}); });
    // Starts in the empty state, with the summary and the clear button hidden.
    setProject({});
}

void SpringImportRow::browse()
{
    auto* dialog = new QFileDialog(window(), qtTrId("codeGen.springInitSelect"), QDir::homePath());
    // open() returns at once, so the dialog has to outlive this function and deletes itself when
    // it's closed.
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setFileMode(QFileDialog::ExistingFile);
    dialog->setMimeTypeFilters({u"application/zip"_s});
    dialog->setLabelText(QFileDialog::Accept, qtTrId("codeGen.springInitImport"));
    connect(dialog, &QFileDialog::fileSelected, this,
            [this](const QString& path) { start(importArchive(path), "importing a Spring project"); });
    dialog->open();
}

// The path is taken by value, because the coroutine keeps running after the caller's string may be
// gone.
Task<> SpringImportRow::importArchive(QString path)
{
    // The row can be deleted while the archive is being parsed. The pointer then becomes null, and
    // it's checked before each use of a member after the wait.
    const QPointer self(this);
    QString problem;
    try {
        const SpringInitializerConfig project = co_await SpringInitializerParser::parseZipFile(path);
        if (self)
            setProject(project);
        co_return;
    } catch (const Error& error) {
        // A handler can't contain co_await, so the message is kept and the alert is shown after
        // the try block.
        problem = error.message();
    }
    if (self)
        co_await warn(qtTrId("codeGen.importFailed"), problem, window());
}

// Replaces the project, or removes it if the argument is empty. The signal is emitted at each
// call, even if the build tool is the same as before.
void SpringImportRow::setProject(const std::optional<SpringInitializerConfig>& project)
{
    m_project = project;
    m_fileName->setText(project ? QFileInfo(project->zipPath).fileName() : QString());
    m_summary->setText(project ? project->summary() : QString());
    m_summary->setVisible(project.has_value());
    m_clearButton->setVisible(project.has_value());
    Q_EMIT buildToolChanged(project ? std::optional(project->buildTool) : std::nullopt);
}
