#pragma once

#include "ui/markdown/MarkdownOptions.h"

#include <QWidget>

/// A model's answer as a well-set page: as high as its content at its width, with text to select, links to open and
/// code to copy.
class MarkdownView : public QWidget
{
    Q_OBJECT

public:
    explicit MarkdownView(const QString& markdown, MarkdownOptions options = {}, QWidget* parent = nullptr);
};
