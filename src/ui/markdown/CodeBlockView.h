#pragma once

#include "ui/DynamicBackgroundView.h"

/// A program's text in its colours, with a button that copies it. Long lines scroll.
class CodeBlockView : public DynamicBackgroundView
{
    Q_OBJECT

public:
    /// `language` as it was written behind the fence: "cpp", "Python" or nothing.
    explicit CodeBlockView(const QString& code, const QString& language = {}, QWidget* parent = nullptr);
};
