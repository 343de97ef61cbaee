/*
 * Shows the result of a finished run: a symbol and title, three boxes with numbers, the folder,
 * and an optional scope and warning. The constructor builds all of it once, with the number labels
 * still empty. configure() then fills it in from the run's statistics and can be called again,
 * because it sets every text and visibility that depends on them.
 */
#include "wizard/run/GenerationSummaryView.h"

#include "ui/DynamicBackgroundView.h"
#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"
#include "wizard/GenerationType.h"
#include "wizard/WrappedText.h"

#include <QVBoxLayout>

namespace {
Label* newCenteredLabel(Theme::Text size, Label::Tone tone)
{
    auto* label = new Label({}, size, tone);
    label->setAlignment(Qt::AlignCenter);
    return label;
}
} // namespace

// Members are initialized in the order of their declaration. newWarningBox() uses m_warning, so
// m_warning has to be declared before m_warningBox.
GenerationSummaryView::GenerationSummaryView()
    : m_symbol(new SymbolView(Symbol::success, Theme::step * 12)),
      m_title(newCenteredLabel(Theme::Text::title, Label::Tone::normal)),
      m_subtitle(newCenteredLabel(Theme::Text::body, Label::Tone::secondary)),
      m_path(new WrappedText(Theme::Text::monospaced)), m_scope(new WrappedText), m_warning(new WrappedText),
      m_warningBox(newWarningBox())
{
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step);
    // One part of the spare height goes above the content and two parts below it, so the content
    // sits a little above the middle: 90 spare pixels are split into 30 and 60.
    column->addStretch(1);
    column->addWidget(m_symbol, 0, Qt::AlignHCenter);
    column->addSpacing(Theme::step * 2);
    column->addWidget(m_title);
    column->addWidget(m_subtitle);
    column->addSpacing(Theme::step * 4);
    // This also creates the labels of the three boxes. Their pointers are null before, so
    // configure() depends on it.
    column->addLayout(newStatBoxes());
    column->addSpacing(Theme::step * 4);
    column->addWidget(new Label(qtTrId("codeGen.summaryLocation"), Theme::Text::caption));
    column->addWidget(m_path);
    column->addSpacing(Theme::step * 3);
    column->addWidget(m_scope);
    column->addSpacing(Theme::step * 3);
    column->addWidget(m_warningBox);
    column->addStretch(2);
}

QLayout* GenerationSummaryView::newStatBoxes()
{
    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 3);
    for (StatBox* box : {&m_files, &m_time, &m_sizeOrFixes}) {
        auto* card = new DynamicBackgroundView(Theme::Color::card);
        auto* lines = new QVBoxLayout(card);
        // Adding a number to QMargins adds it to all four sides.
        lines->setContentsMargins(QMargins() + Theme::step * 3);
        lines->setSpacing(0);
        lines->addWidget(box->value = newCenteredLabel(Theme::Text::title, Label::Tone::accent));
        lines->addWidget(box->caption = newCenteredLabel(Theme::Text::caption, Label::Tone::secondary));
        // Equal stretch factors let the three cards share the row evenly, whatever their numbers
        // are.
        row->addWidget(card, 1);
    }
    // The third box gets no caption here, because what it counts depends on the run.
    m_files.caption->setText(qtTrId("codeGen.summaryFilesCreated"));
    m_time.caption->setText(qtTrId("codeGen.summaryTimeElapsed"));
    return row;
}

QWidget* GenerationSummaryView::newWarningBox()
{
    auto* box = new DynamicBackgroundView(Theme::Color::warning.withOpacity(0.12));
    auto* row = new QHBoxLayout(box);
    row->setContentsMargins(QMargins() + Theme::step * 3);
    row->addWidget(new SymbolView(Symbol::warning, Theme::step * 4, Theme::Color::warning), 0, Qt::AlignTop);
    // The text belongs to the box, so hiding the box hides the symbol and the text together.
    row->addWidget(m_warning);
    return box;
}

void GenerationSummaryView::configure(const GenerationStats& stats, AppType type)
{
    // Success needs a check that has passed and no failed files. Without a passed check, the
    // warning look appears even if every file was written. WizardRun adds files that have vanished
    // since to filesFailed, so those count here too.
    if (stats.buildValidated == true && stats.filesFailed == 0) {
        m_symbol->setSymbol(Symbol::success, Theme::Color::success);
        // QT_TRID_NOOP only marks the IDs for the translation tools. textFor() gets the IDs
        // themselves, not translated texts.
        m_title->setText(textFor(type, QT_TRID_NOOP("codeGen.summaryAppTitle"), QT_TRID_NOOP("codeGen.summaryTitle")));
        m_subtitle->setText(qtTrId("codeGen.summarySubtitle"));
    } else {
        m_symbol->setSymbol(Symbol::warning, Theme::Color::warning);
        m_title->setText(qtTrId("codeGen.completeWarningsTitle"));
        m_subtitle->setText(qtTrId("codeGen.completeWarningsSubtitle"));
    }
    // Counts every path that was created, including files that have been deleted since.
    m_files.value->setText(QString::number(stats.createdFilePaths.size()));
    m_time.value->setText(stats.formattedDuration());
    // Each branch sets both the number and its caption, so a second call can't leave them
    // mismatched. Three fixed errors show "3". With none, 1,500,000 bytes show as "1.5 MB" in
    // English.
    if (stats.errorsFixed > 0) {
        m_sizeOrFixes.value->setText(QString::number(stats.errorsFixed));
        m_sizeOrFixes.caption->setText(qtTrId("codeGen.summaryErrorsFixed"));
    } else {
        m_sizeOrFixes.value->setText(locale().formattedDataSize(stats.totalBytes, 1, QLocale::DataSizeSIFormat));
        m_sizeOrFixes.caption->setText(qtTrId("codeGen.summaryTotalSize"));
    }
    m_scope->setPlainText(stats.scope);
    m_scope->setVisible(!stats.scope.isEmpty());
    m_path->setPlainText(stats.outputPath);
    m_warning->setPlainText(stats.warningMessage.value_or(QString()));
    // The box depends on whether there is a message at all, not on its length.
    m_warningBox->setVisible(stats.warningMessage.has_value());
}
