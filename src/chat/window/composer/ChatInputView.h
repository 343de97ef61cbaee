#pragma once

#include "ui/controls/PasteableTextView.h"

/// The field for typing a question. It grows with its text, up to a few lines. Enter sends the question. With Shift or
/// Alt, it starts a new line.
class ChatInputView : public PasteableTextView
{
    Q_OBJECT

public:
    ChatInputView();

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return {0, sizeHint().height()}; }

Q_SIGNALS:
    void sendRequested();
    void filesPasted(const QStringList& paths);
    void picturePasted();

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    bool canInsertFromMimeData(const QMimeData* source) const override;
    void insertFromMimeData(const QMimeData* source) override;
    void resizeEvent(QResizeEvent* event) override;
};
