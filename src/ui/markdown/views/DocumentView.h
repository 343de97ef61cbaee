#pragma once

#include "ui/markdown/views/SelectableView.h"

#include <QTextDocument>

/// Text that a QTextDocument lays out.
class DocumentView : public SelectableView
{
    Q_OBJECT

public:
    QString selectedText() const override;
    int length() const override { return m_document.characterCount() - 1; }

protected:
    DocumentView(TextSelection& selection, QWidget* parent);

    /// Fills the empty document; called again when the colours change.
    virtual void write(QTextCursor& cursor) = 0;
    void rewrite();
    QTextDocument& document() { return m_document; }
    const QTextDocument& document() const { return m_document; }

    /// Draws what lies behind the text.
    virtual void paintBehind(QPainter&, const QRectF& /*visible*/) {}

private:
    QSizeF contentSize(int width) const override;
    void paintContent(QPainter& painter, const QRectF& visible) override;
    int positionInContent(const QPointF& point) const override;
    std::pair<int, int> wordAt(int position) const override;
    QString addressAt(const QPointF& point) const override;
    void breakLines(int width) const;
    /// As people write it: with the markers of lists, and tabs between a table's cells.
    QString textBetween(int from, int to) const;

    mutable QTextDocument m_document; ///< its lines are broken for the width last asked for
};
