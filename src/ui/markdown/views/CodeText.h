#pragma once

#include "ui/markdown/parsing/SyntaxHighlighter.h"
#include "ui/markdown/views/SelectableView.h"

#include <memory>
#include <QTextLayout>

/// Code with syntax highlighting. Lines don't wrap: long ones scroll, and extremely long ones are split into several
/// rows. Only rows that are drawn or pointed at are laid out, so a megabyte takes hardly longer than a page.
class CodeText : public SelectableView
{
    Q_OBJECT

public:
    /// `language` is what was written after the fence, and may be empty.
    CodeText(const QString& code, const QString& language, TextSelection& selection, QWidget* parent = nullptr);

    QString selectedText() const override { return m_code.sliced(selectedFrom(), selectedTo() - selectedFrom()); }
    int length() const override { return int(m_code.size()); }
    /// The width at which no scrolling is needed.
    int naturalWidth() const { return qCeil(contentSize(0).width()); }

private:
    QSizeF contentSize(int width) const override;
    void paintContent(QPainter& painter, const QRectF& visibleRect) override;
    int positionInContent(const QPointF& point) const override;
    std::pair<int, int> wordAt(int position) const override;

    int startOf(QStringView row) const { return int(row.data() - m_code.constData()); }
    std::unique_ptr<QTextLayout> layOut(QStringView row) const;
    QList<QTextLayout::FormatRange> formatsOf(QStringView row) const;
    double widestRowWidth() const;

    const QString m_code;
    const QList<QStringView> m_rows; ///< the rows of `m_code`
    const QList<SyntaxHighlighter::Span> m_spans;
    double m_contentWidth;
};
