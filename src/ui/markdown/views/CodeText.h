#pragma once

#include "ui/markdown/parsing/SyntaxHighlighter.h"
#include "ui/markdown/views/SelectableView.h"

#include <memory>
#include <QTextLayout>

/// Code in its colours. Lines don't wrap; long ones scroll, and endless ones go on in the next row. A row is laid out
/// only while it is drawn or pointed at, so that a megabyte costs little more than a page.
class CodeText : public SelectableView
{
    Q_OBJECT

public:
    /// `language` as written behind the fence; may be empty.
    CodeText(const QString& code, const QString& language, TextSelection& selection, QWidget* parent = nullptr);

    QString selectedText() const override { return m_code.sliced(selectedFrom(), selectedTo() - selectedFrom()); }
    int length() const override { return int(m_code.size()); }
    /// From which on it needn't scroll.
    int naturalWidth() const { return qCeil(contentSize(0).width()); }

private:
    QSizeF contentSize(int width) const override;
    void paintContent(QPainter& painter, const QRectF& visible) override;
    int positionInContent(const QPointF& point) const override;
    std::pair<int, int> wordAt(int position) const override;

    int startOf(QStringView row) const { return int(row.data() - m_code.constData()); }
    std::unique_ptr<QTextLayout> layOut(QStringView row) const;
    QList<QTextLayout::FormatRange> formatsOf(QStringView row) const;
    double widestRow() const;

    const QString m_code;
    const QList<QStringView> m_rows; ///< of `m_code`
    const QList<SyntaxHighlighter::Span> m_spans;
    double m_width;
};
