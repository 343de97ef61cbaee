#pragma once

#include <QWidget>

class GenerationLogView;
class Label;
class QProgressBar;

/// Shows a run while it's in progress and after it has failed: the stage, the files, the log, and the model.
class GenerationProgressView : public QWidget
{
public:
    GenerationProgressView();

    GenerationLogView& log() const { return *m_log; }

    /// Clears everything from the last run.
    void begin(const QString& logHeader);
    void showGenerating(const QString& title, const QString& status);
    void updateFileProgress(int current, int total);
    void setModelName(const QString& name);
    void showFailure(const QString& message);

private:
    Label* const m_title;
    Label* const m_status;
    QProgressBar* const m_progressBar;
    GenerationLogView* const m_log;
    Label* const m_modelLabel;
};
