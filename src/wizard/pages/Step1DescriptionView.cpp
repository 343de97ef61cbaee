/*
 * Asks for a name and a description, with wording that depends on whether the request is for a
 * script or an app. The constructor leaves the heading and the field titles empty, and loadData()
 * fills them in, so a request has to be loaded before the page is shown. Missing input is
 * explained in a label below the fields, which disappears at the next edit.
 */
#include "wizard/pages/Step1DescriptionView.h"

#include "ui/controls/PasteableTextView.h"
#include "ui/labels/Label.h"

#include <QLabel>
#include <QLineEdit>
#include <QRegularExpression>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

Step1DescriptionView::Step1DescriptionView()
    : m_name(new QLineEdit), m_description(new PasteableTextView),
      m_missingInput(new Label({}, Theme::Text::caption, Label::Tone::danger))
{
    // The limit also applies to setText(), so a longer name from a request is cut to 50
    // characters.
    m_name->setMaxLength(50);
    // addField() returns a container; the title label inside is looked up and kept, because its
    // text changes with the app type.
    m_nameLabel = addField({}, m_name)->findChild<QLabel*>();
    QWidget* description = addField({}, m_description);
    m_descriptionLabel = description->findChild<QLabel*>();
    column().setStretchFactor(description, 1);
    column().addWidget(m_missingInput);
    m_missingInput->hide();
    connect(m_name, &QLineEdit::textChanged, m_missingInput, &QWidget::hide);
    connect(m_description, &QPlainTextEdit::textChanged, m_missingInput, &QWidget::hide);
}

QWidget* Step1DescriptionView::missingInput() const
{
    // The file name is made from the letters and digits in this name.
    static const QRegularExpression letterOrDigit(uR"([\p{L}\p{N}])"_s);
    // One letter or digit of any script is enough: "Ü!" passes, while "---" and an empty name
    // don't.
    if (!m_name->text().contains(letterOrDigit))
        return m_name;
    // A description of only spaces or line breaks counts as missing.
    return m_description->toPlainText().trimmed().isEmpty() ? m_description : nullptr;
}

void Step1DescriptionView::explainMissingInput()
{
    // Expects that something is missing, because anything but the name leads to the text about the
    // description. If both are missing, the name is reported, since missingInput() checks it
    // first.
    m_missingInput->setText(missingInput() == m_name ? qtTrId("codeGen.nameMissing")
                                                     : qtTrId("codeGen.descriptionMissing"));
    m_missingInput->show();
}

void Step1DescriptionView::saveData(CodeGenerationRequest& request) const
{
    request.appName = m_name->text();
    request.problemSolving = m_description->toPlainText();
}

void Step1DescriptionView::loadData(const CodeGenerationRequest& request)
{
    // Binds the app type, so that each call below only has to pass the ID for an app and then the
    // ID for a script.
    const auto text = std::bind_front(textFor, request.appType);
    setHeading(text(QT_TRID_NOOP("codeGen.step1Title"), QT_TRID_NOOP("codeGen.scriptTitle")),
               text(QT_TRID_NOOP("codeGen.step1Subtitle"), QT_TRID_NOOP("codeGen.scriptSubtitle")));
    m_nameLabel->setText(text(QT_TRID_NOOP("codeGen.appName"), QT_TRID_NOOP("codeGen.scriptName")));
    m_name->setPlaceholderText(
        text(QT_TRID_NOOP("codeGen.appNamePlaceholder"), QT_TRID_NOOP("codeGen.scriptNamePlaceholder")));
    m_descriptionLabel->setText(text(QT_TRID_NOOP("codeGen.problemSolving"), QT_TRID_NOOP("codeGen.scriptWhatToDo")));

    m_name->setText(request.appName);
    // Setting the same text would lose the cursor position and the undo history.
    if (m_description->toPlainText() != request.problemSolving)
        m_description->setPlainText(request.problemSolving);
}
