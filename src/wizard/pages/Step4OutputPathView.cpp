/*
 * Asks for the output folder, which can be typed or picked in a dialog. Both ways end in the same
 * line edit, whose changes trigger validation. Saving turns the text into a full path, so the
 * field shows that path when the request is loaded again.
 */
#include "wizard/pages/Step4OutputPathView.h"

#include "base/Files.h"
#include "ui/controls/Button.h"
#include "ui/layout/Arrangement.h"
#include "ui/Theme.h"

#include <QFileDialog>
#include <QLineEdit>
#include <QVBoxLayout>

Step4OutputPathView::Step4OutputPathView() : m_path(new QLineEdit)
{
    m_path->setAccessibleName(qtTrId("codeGen.outputPath"));
    auto* browseButton = new Button(qtTrId("codeGen.browse"));
    addField(qtTrId("codeGen.outputPath"), Arrangement::row({m_path, browseButton}, Theme::step * 2));
    column().addStretch(1);
    setFocusProxy(m_path);

    connect(m_path, &QLineEdit::textChanged, this, &WizardStepView::validationChanged);
    connect(browseButton, &Button::clicked, this, &Step4OutputPathView::browse);
}

QWidget* Step4OutputPathView::missingInput() const
{
    // Only an empty path is reported; whether the folder exists isn't checked here.
    return m_path->text().trimmed().isEmpty() ? m_path : nullptr;
}

void Step4OutputPathView::saveData(CodeGenerationRequest& request) const
{
    // For example, "apps/shop" becomes "apps/shop/", is appended to the home folder, and loses the
    // slash again in cleanPath(). An absolute path passes through filePath() without the home
    // folder. Empty input stays empty, because it would otherwise turn into a path.
    const QString typedPath = m_path->text().trimmed();
    // The slash makes sure that a lone "~" is expanded, too.
    request.outputPath =
        typedPath.isEmpty() ? QString() : QDir::cleanPath(QDir::home().filePath(expandHome(typedPath + u'/')));
}

void Step4OutputPathView::loadData(const CodeGenerationRequest& request)
{
    const auto text = std::bind_front(textFor, request.appType);
    setHeading(qtTrId("codeGen.outputTitle"),
               text(QT_TRID_NOOP("codeGen.step4Subtitle"), QT_TRID_NOOP("codeGen.scriptOutputSubtitle")));
    m_path->setPlaceholderText(
        text(QT_TRID_NOOP("codeGen.appOutputPlaceholder"), QT_TRID_NOOP("codeGen.scriptOutputPlaceholder")));
    m_path->setText(request.outputPath);
}

void Step4OutputPathView::browse()
{
    auto* dialog = new QFileDialog(window(), qtTrId("codeGen.outputTitle"), QDir::homePath());
    // The dialog is shown without blocking, so it has to delete itself when it's closed.
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setFileMode(QFileDialog::Directory);
    dialog->setOption(QFileDialog::ShowDirsOnly);
    dialog->setLabelText(QFileDialog::Accept, qtTrId("codeGen.selectFolder"));
    // Setting the text emits textChanged, so a picked folder is validated like a typed one.
    connect(dialog, &QFileDialog::fileSelected, m_path, &QLineEdit::setText);
    dialog->open();
}
