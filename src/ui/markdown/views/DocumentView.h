#pragma once

#include <QAccessible>
#include <QTextDocument>
#include <QWidget>

class QScrollBar;
class TextSelection;

/// Text that can be read and selected, but not edited. The view is as high as its content, and scrolls horizontally if
/// that is too wide. The Tab key stops here only if there's a screen reader, because it reads what has the focus.
class DocumentView : public QWidget, private QAccessible::ActivationObserver
{
    Q_OBJECT

public:
    ~DocumentView() override;

    int heightForWidth(int width) const override;
    /// The width at which no line has to wrap.
    int naturalWidth() const;

    int positionAt(const QPoint& point) const;
    /// Highlights the selected part. Nothing is selected if both positions are the same.
    void showSelection(int from, int to);
    /// If a point on the screen is at an edge of the visible text, scrolls further in that direction. Returns false if
    /// nothing moved.
    bool scrollToward(const QPoint& onScreen);
    QString selectedText() const { return textBetween(m_selectedFrom, m_selectedTo); }
    int length() const { return m_document.characterCount() - 1; }

protected:
    /// `selection` may extend over several views.
    explicit DocumentView(TextSelection& selection, QWidget* parent = nullptr);

    /// Writes the content into an empty document. Called again when the colors change.
    virtual void write(QTextCursor& cursor) = 0;
    void rewrite();
    QTextDocument& document() { return m_document; }
    const QTextDocument& document() const { return m_document; }

    /// The text as people would type it, with list markers, and with tabs between the cells of a table.
    virtual QString textBetween(int from, int to) const;
    /// Draws what is behind the text.
    virtual void paintBackground(QPainter&, const QRectF& /*visibleRect*/) {}

    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    void accessibilityActiveChanged(bool isActive) final;
    QSizeF contentSize(int width) const;
    void paintText(QPainter& painter, const QRectF& visibleRect);
    /// Where a point of the view is in the document, which may have been scrolled.
    QPointF inContent(const QPointF& point) const;
    QString addressAt(const QPointF& point) const;

    TextSelection& m_selection;
    QScrollBar* m_scrollBar;
    mutable QTextDocument m_document; ///< its lines are wrapped for the last width that was asked for
    int m_selectedFrom = 0;
    int m_selectedTo = 0;
};
