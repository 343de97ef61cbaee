#pragma once

#include "ui/DynamicBackgroundView.h"

class TextSelection;

/// A program's text in its colours, with a button that copies it. Long lines scroll.
class CodeBlockView : public DynamicBackgroundView
{
    Q_OBJECT

public:
    /// `language` as it was written behind the fence: "cpp", "Python" or nothing.
    CodeBlockView(const QString& code, const QString& language, TextSelection& selection, QWidget* parent = nullptr);
};
