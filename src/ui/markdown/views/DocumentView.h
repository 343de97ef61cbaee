#pragma once

#include "ui/markdown/views/SelectableView.h"

#include <QTextDocument>

/// Text that is laid out by a QTextDocument.
class DocumentView : public SelectableView
{
    Q_OBJECT

public:
    QString selectedText() const override;
    int length() const override { return m_document.characterCount() - 1; }

protected:
    DocumentView(TextSelection& selection, QWidget* parent);

    /// Writes the content into an empty document. Called again when the colors change.
    virtual void write(QTextCursor& cursor) = 0;
    void rewrite();
    QTextDocument& document() { return m_document; }
    const QTextDocument& document() const { return m_document; }

    /// Draws what is behind the text.
    virtual void paintBackground(QPainter&, const QRectF& /*visibleRect*/) {}

private:
    QSizeF contentSize(int width) const override;
    void paintContent(QPainter& painter, const QRectF& visibleRect) override;
    int positionInContent(const QPointF& point) const override;
    std::pair<int, int> wordAt(int position) const override;
    QString addressAt(const QPointF& point) const override;
    void breakLines(int width) const;
    /// The text as people would type it, with list markers, and with tabs between the cells of a table.
    QString textBetween(int from, int to) const;

    mutable QTextDocument m_document; ///< its lines are wrapped for the last width that was asked for
};
