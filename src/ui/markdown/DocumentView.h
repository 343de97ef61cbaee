#pragma once

#include <QTextBrowser>

/// Text to read and to select, as high as its content at its width. It scrolls sideways only, when it must; turning the
/// wheel moves what is around it.
class DocumentView : public QTextBrowser
{
    Q_OBJECT

public:
    explicit DocumentView(QWidget* parent = nullptr);

    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    void wheelEvent(QWheelEvent* event) override;

    /// Writes the document; called again when its colours change.
    virtual void write(QTextCursor& cursor) = 0;
    void rewrite();
};
