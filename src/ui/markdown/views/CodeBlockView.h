#pragma once

#include "ui/DynamicBackgroundView.h"

class TextSelection;

/// A block of code with syntax highlighting and a button to copy it. Long lines scroll.
class CodeBlockView : public DynamicBackgroundView
{
public:
    /// `language` is what was written after the fence: "cpp", "Python", or nothing.
    CodeBlockView(const QString& code, const QString& language, TextSelection& selection, QWidget* parent = nullptr);
};
