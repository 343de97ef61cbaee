#pragma once

#include <QCoreApplication>

/// How the explanation window presents what it is about. The defaults are those for code.
struct ExplanationStyle
{
    QString windowTitle = qtTrId("explanation.windowTitle");
    QString codeHeaderTitle = qtTrId("explanation.selectedCode");
    QString explanationHeaderTitle = qtTrId("explanation.explanation");
    QString modifiedHeaderTitle = qtTrId("explanation.modifiedCode");
    bool isProse = false; ///< its lines wrap, and no word is coloured

    static ExplanationStyle forText()
    {
        return {.windowTitle = qtTrId("explanation.explanation"),
                .codeHeaderTitle = qtTrId("chat.selectedText"),
                .modifiedHeaderTitle = qtTrId("explanation.modifiedText"),
                .isProse = true};
    }
};
