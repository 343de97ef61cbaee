#pragma once

#include <QTextDocument>
#include <QWidget>

class QScrollBar;
class TextSelection;

/// Text to read and to select, as high as its content at its width. What is too wide scrolls sideways.
class DocumentView : public QWidget
{
    Q_OBJECT

public:
    int heightForWidth(int width) const override;

    int positionAt(const QPoint& point) const;
    /// Marks what is selected here; nothing when both are the same.
    void showSelection(int from, int to);
    QString selectedText() const;
    int length() const { return m_document.characterCount() - 1; }

protected:
    /// `selection` may span several views.
    DocumentView(TextSelection& selection, QWidget* parent);

    /// Fills the empty document; called again when the colours change.
    virtual void write(QTextCursor& cursor) = 0;
    void rewrite();
    QTextDocument& document() { return m_document; }
    const QTextDocument& document() const { return m_document; }

    /// Draws what lies behind the text.
    virtual void paintBehind(QPainter&, const QRectF& /*visible*/) {}

    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    void breakLines(int width) const;
    QPointF inDocument(const QPointF& point) const;
    QString addressAt(const QPoint& point) const;

    TextSelection& m_selection;
    mutable QTextDocument m_document; ///< its lines are broken for the width last asked for
    QScrollBar* m_scrollBar;
    int m_selectedFrom = 0;
    int m_selectedTo = 0;
};
