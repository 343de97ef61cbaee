#pragma once

#include <QCoreApplication>

/// How the explanation window presents its subject. The defaults are for code.
struct ExplanationStyle
{
    QString windowTitle = qtTrId("explanation.windowTitle");
    QString codeHeaderTitle = qtTrId("explanation.selectedCode");
    QString explanationHeaderTitle = qtTrId("explanation.explanation");
    QString modifiedHeaderTitle = qtTrId("explanation.modifiedCode");
    bool isProse = false; ///< wraps lines, and doesn't highlight syntax

    static ExplanationStyle forText()
    {
        return {.windowTitle = qtTrId("explanation.explanation"),
                .codeHeaderTitle = qtTrId("chat.selectedText"),
                .modifiedHeaderTitle = qtTrId("explanation.modifiedText"),
                .isProse = true};
    }
};
