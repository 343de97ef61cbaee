#pragma once

#include "ui/markdown/MarkdownOptions.h"

#include <QHash>
#include <QWidget>

/// Displays a model's answer as formatted text that can be selected, with links to open and code to copy. The view is
/// as high as its content.
class MarkdownView : public QWidget
{
    Q_OBJECT

public:
    explicit MarkdownView(const QString& markdown, MarkdownOptions options = {});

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
    /// Heights by width. Layouts keep asking for the same ones, and calculating a height wraps all lines again.
    mutable QHash<int, int> m_heights;
};
