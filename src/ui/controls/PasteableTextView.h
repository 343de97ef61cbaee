#pragma once

#include <QPlainTextEdit>

/// Several lines of plain text. Tab leaves it, as it leaves every field.
class PasteableTextView : public QPlainTextEdit
{
    Q_OBJECT

public:
    explicit PasteableTextView(const QString& placeholder = {}, QWidget* parent = nullptr);

protected:
    void insertFromMimeData(const QMimeData* source) override;
};
