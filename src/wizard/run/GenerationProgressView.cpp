/*
 * Lays out the page for a run and updates it as the run goes on. begin() has to come first,
 * because it resets the texts and the log and hides the progress bar until the first file count
 * arrives. A failure reuses the title and status labels for a short version of the message, and
 * writes the whole message to the log.
 */
#include "wizard/run/GenerationProgressView.h"

#include "base/text/Text.h"
#include "ui/labels/Label.h"
#include "ui/labels/WaitReasonLabel.h"
#include "wizard/run/GenerationLogView.h"

#include <QProgressBar>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

GenerationProgressView::GenerationProgressView()
    : m_title(new Label({}, Theme::Text::title)), m_status(new Label({}, Theme::Text::body, Label::Tone::secondary)),
      m_progressBar(new QProgressBar), m_log(new GenerationLogView), m_modelLabel(new Label({}, Theme::Text::caption))
{
    m_status->setMinimumWidth(1); // otherwise, a long path would widen the window
    m_progressBar->setTextVisible(false);
    QSizePolicy retainedSize = m_progressBar->sizePolicy();
    // A hidden bar keeps its space, so the log below doesn't jump when the bar appears or goes.
    retainedSize.setRetainSizeWhenHidden(true);
    m_progressBar->setSizePolicy(retainedSize);

    auto* column = new QVBoxLayout(this);
    column->addWidget(m_title);
    column->addWidget(m_status);
    column->addWidget(new WaitReasonLabel);
    column->addWidget(m_progressBar);
    // The log is the only item with a stretch factor, so it gets the spare height.
    column->addWidget(m_log, 1);
    column->addWidget(m_modelLabel);
    // Focus given to the page goes to the log, so that the keyboard can scroll it.
    setFocusProxy(m_log);
}

void GenerationProgressView::begin(const QString& logHeader)
{
    showGenerating(qtTrId("codeGen.startingTitle"), qtTrId("codeGen.startingStatus"));
    m_progressBar->hide();
    m_log->setLogHeader(logHeader);
}

void GenerationProgressView::showGenerating(const QString& title, const QString& status)
{
    m_title->setText(title);
    m_status->setText(status);
}

void GenerationProgressView::updateFileProgress(int current, int total)
{
    // The maximum has to be set first, because QProgressBar ignores a value outside its range.
    // With an old maximum of 5, a value of 8 out of 10 would be lost. A total of 0 makes the bar
    // show activity without an amount.
    m_progressBar->setMaximum(total);
    m_progressBar->setValue(current);
    m_progressBar->show();
}

void GenerationProgressView::setModelName(const QString& name)
{
    m_modelLabel->setText(qtTrId("codeGen.modelLabel").arg(name));
}

void GenerationProgressView::showFailure(const QString& message)
{
    // A compiler's message may fill pages. The complete text is in the log.
    const QString text = message.simplified();
    const QString shortText = firstCharacters(text, 240);
    // The ellipsis appears only if something was cut: 300 characters become 240 and the ellipsis,
    // while 240 or fewer stay as they are. Line breaks have already become spaces.
    showGenerating(qtTrId("codeGen.failedTitle"), shortText == text ? text : shortText + u'…');
    m_progressBar->hide();
    m_log->appendLog({});
    m_log->appendLog(u"=== GENERATION FAILED ==="_s, GenerationLogStyle::error);
    m_log->appendLog(u"ERROR: "_s + message, GenerationLogStyle::error);
}
