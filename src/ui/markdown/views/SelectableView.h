#pragma once

#include <QAccessible>
#include <QWidget>

class QScrollBar;
class TextSelection;

/// Text to read and to select, as high as its content at its width. What is too wide scrolls sideways. How the text is
/// laid out is left to the derived class, whose points are those of the unscrolled content. While there is a screen
/// reader, which reads what has the keyboard, the Tab key comes here.
class SelectableView : public QWidget, private QAccessible::ActivationObserver
{
    Q_OBJECT

public:
    ~SelectableView() override;

    int heightForWidth(int width) const override;

    int positionAt(const QPoint& point) const { return positionInContent(inContent(point)); }
    /// Marks what is selected here; nothing when both are the same.
    void showSelection(int from, int to);
    /// When a point on the screen lies at an edge of what is seen of the text, more of it comes into view there.
    bool scrollTowards(const QPoint& onScreen);
    virtual QString selectedText() const = 0;
    virtual int length() const = 0;

protected:
    /// `selection` may span several views.
    SelectableView(TextSelection& selection, QWidget* parent);

    virtual QSizeF contentSize(int width) const = 0;
    virtual void paintContent(QPainter& painter, const QRectF& visible) = 0;
    virtual int positionInContent(const QPointF& point) const = 0;
    /// Where the word at this position begins and ends.
    virtual std::pair<int, int> wordAt(int position) const = 0;
    /// Empty where there is no link.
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
