#pragma once

#include <QWidget>

class GenerationLogView;
class Label;
class QProgressBar;

/// A run while it goes on and after it has failed: its stage, its files, its log and its model.
class GenerationProgressView : public QWidget
{
public:
    GenerationProgressView();

    GenerationLogView& log() const { return *m_log; }

    /// Nothing of an earlier run stays.
    void begin(const QString& logHeader);
    void showGenerating(const QString& title, const QString& status);
    void updateFileProgress(int current, int total);
    void setModelName(const QString& name);
    void showFailure(const QString& message);

private:
    Label* const m_title;
    Label* const m_status;
    QProgressBar* const m_bar;
    GenerationLogView* const m_log;
    Label* const m_model;
};
