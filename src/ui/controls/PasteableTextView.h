#pragma once

#include <QPlainTextEdit>

/// A field for several lines of plain text. The Tab key goes to the next control, as in all fields.
class PasteableTextView : public QPlainTextEdit
{
    Q_OBJECT

public:
    explicit PasteableTextView(const QString& placeholder = {}, QWidget* parent = nullptr);

protected:
    void insertFromMimeData(const QMimeData* source) override;
};
