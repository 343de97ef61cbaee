#pragma once

#include "ui/markdown/MarkdownOptions.h"

#include <QHash>
#include <QWidget>

class TextSelection;

/// A model's answer as a well-set page: as high as its content at its width, with text to select, links to open and
/// code to copy.
class MarkdownView : public QWidget
{
    Q_OBJECT

public:
    /// A part of a longer text takes that one's selection.
    explicit MarkdownView(const QString& markdown, MarkdownOptions options = {}, TextSelection* whole = nullptr);

    int heightForWidth(int width) const override;

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    struct Section
    {
        QWidget* view;
        int indent;
    };

    void add(QWidget* view, int indent);

    QList<Section> m_sections;
    /// Layouts ask for the same widths again and again, and each answer means breaking all lines anew.
    mutable QHash<int, int> m_heights;
};
