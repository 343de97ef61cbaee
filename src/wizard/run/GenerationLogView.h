#pragma once

#include "codegen/GenerationLogStyle.h"

#include <QPlainTextEdit>

/// The log of a run: its header, then coloured lines with their times. Its plain text is what gets saved.
class GenerationLogView : public QPlainTextEdit
{
    Q_OBJECT

public:
    GenerationLogView();

    /// Begins the log anew with this text, which gets no time.
    void setLogHeader(const QString& header);
    /// Scrolls to the new line.
    void appendLog(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal);
    /// The log as it is now, small enough for an alert.
    QWidget* createLogAccessoryView() const;

protected:
    void showEvent(QShowEvent* event) override;

private:
    void append(const QString& text, GenerationLogStyle style);
    void recolour();
    void scrollToEnd();
};
