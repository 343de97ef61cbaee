#pragma once

#include "codegen/GenerationStats.h"
#include "codegen/request/GenerationOptions.h"

#include <QWidget>

class Label;
class QLayout;
class SymbolView;
class WrappedText;

/// What a run has created, and where. The summary is green only if every file was written and passed its check.
class GenerationSummaryView : public QWidget
{
public:
    GenerationSummaryView();

    void configure(const GenerationStats& stats, AppType type);

private:
    struct StatBox
    {
        Label* value = nullptr;
        Label* caption = nullptr;
    };

    QLayout* newStatBoxes();
    QWidget* newWarningBox();

    SymbolView* const m_symbol;
    Label* const m_title;
    Label* const m_subtitle;
    StatBox m_files;
    StatBox m_time;
    StatBox m_sizeOrFixes; ///< the number of fixed errors, or the total size if there weren't any
    WrappedText* const m_path;
    WrappedText* const m_scope;
    WrappedText* const m_warning;
    QWidget* const m_warningBox;
};
