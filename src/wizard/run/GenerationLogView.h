#pragma once

#include "codegen/GenerationLogStyle.h"

#include <QPlainTextEdit>

/// The log of a run: a header, then colored lines with their times. Saving it uses the plain text.
class GenerationLogView : public QPlainTextEdit
{
    Q_OBJECT

public:
    GenerationLogView();

    /// Clears the log, and starts it with this text, which gets no time.
    void setLogHeader(const QString& header);
    /// Adds a line and scrolls to it.
    void appendLog(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal);
    /// A copy of the current log that is small enough for an alert.
    QWidget* createLogAccessoryView() const;

protected:
    void showEvent(QShowEvent* event) override;

private:
    void append(const QString& text, GenerationLogStyle style);
    void recolor();
    void scrollToEnd();
};
