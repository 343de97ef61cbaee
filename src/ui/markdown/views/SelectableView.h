#pragma once

#include <QAccessible>
#include <QWidget>

class QScrollBar;
class TextSelection;

/// Text that can be read and selected, but not edited. The view is as high as its content, and scrolls horizontally if
/// that is too wide. Derived classes lay out the text; their coordinates ignore scrolling. The Tab key stops here only
/// if there's a screen reader, because it reads what has the focus.
class SelectableView : public QWidget, private QAccessible::ActivationObserver
{
    Q_OBJECT

public:
    ~SelectableView() override;

    int heightForWidth(int width) const override;

    int positionAt(const QPoint& point) const { return positionInContent(inContent(point)); }
    /// Highlights the selected part. Nothing is selected if both positions are the same.
    void showSelection(int from, int to);
    /// If a point on the screen is at an edge of the visible text, scrolls further in that direction. Returns false if
    /// nothing moved.
    bool scrollToward(const QPoint& onScreen);
    virtual QString selectedText() const = 0;
    virtual int length() const = 0;

protected:
    /// `selection` may extend over several views.
    SelectableView(TextSelection& selection, QWidget* parent);

    virtual QSizeF contentSize(int width) const = 0;
    virtual void paintContent(QPainter& painter, const QRectF& visibleRect) = 0;
    virtual int positionInContent(const QPointF& point) const = 0;
    /// The start and the end of the word at this position.
    virtual std::pair<int, int> wordAt(int position) const = 0;
    /// Empty if there's no link.
    virtual QString addressAt(const QPointF&) const { return {}; }

    int selectedFrom() const { return m_selectedFrom; }
    int selectedTo() const { return m_selectedTo; }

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
    QPointF inContent(const QPointF& point) const;

    TextSelection& m_selection;
    QScrollBar* m_scrollBar;
    int m_selectedFrom = 0;
    int m_selectedTo = 0;
};
