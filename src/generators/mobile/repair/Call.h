#pragma once

#include "generators/mobile/repair/Edits.h"
#include "generators/mobile/repair/ScannedCode.h"

/// A call in Kotlin or Swift, up to its closing parenthesis.
struct Call
{
    struct Argument
    {
        QString label; ///< empty if the argument has none
        QString value;
        qsizetype start;
        qsizetype end; ///< after its last code

        qsizetype valueStart() const { return end - value.size(); }
    };

    QString name;
    qsizetype start;
    qsizetype open;  ///< the position of its opening parenthesis
    qsizetype close; ///< the position of its closing parenthesis
    QList<Argument> arguments = {};

    /// Finds calls whose name matches this pattern. Leaves out declarations, and calls that are never closed.
    static QList<Call> find(const ScannedCode& source, const QString& names);

    /// Null if no argument has this label.
    const Argument* argument(QStringView label) const;
    /// Removes one of its `arguments`, along with its comma.
    void remove(const Argument* argument, Edits& edits) const;
};
