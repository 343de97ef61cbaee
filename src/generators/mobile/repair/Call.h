#pragma once

#include "generators/mobile/repair/Edits.h"
#include "generators/mobile/repair/ScannedCode.h"

/// A call in Kotlin or Swift, up to its closing parenthesis.
struct Call
{
    struct Argument
    {
        QString label; ///< empty when it has none
        QString value;
        qsizetype start;
        qsizetype end; ///< behind its last code

        qsizetype valueStart() const { return end - value.size(); }
    };

    QString name;
    qsizetype start;
    qsizetype open;
    qsizetype close;
    QList<Argument> arguments = {};

    /// The calls of what this pattern matches. Declarations, and calls that are never closed, are left out.
    static QList<Call> find(const ScannedCode& source, const QString& names);

    /// Null when none has this label.
    const Argument* argument(QStringView label) const;
    /// Takes one of its `arguments` out, with its comma.
    void remove(const Argument* argument, Edits& edits) const;
};
