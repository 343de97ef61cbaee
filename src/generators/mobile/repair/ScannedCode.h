#pragma once

#include "generators/mobile/repair/CodeScanner.h"

#include <functional>
#include <QRegularExpression>

/// A source whose code is told from its comments and strings. Positions count the code units of its text.
class ScannedCode
{
public:
    using Rewrite = std::function<QString(const QRegularExpressionMatch&)>;

    ScannedCode(QString text, Syntax syntax);

    const QString& text() const { return m_text; }
    /// The text with blanks for comments and for what strings hold. Every position and line break stays.
    const QString& code() const { return m_code; }
    Syntax syntax() const { return m_syntax; }
    CharacterKind kindAt(qsizetype position) const { return m_kinds[size_t(position)]; }

    /// The matches in the text that begin and end in code. They may hold strings, as `import 'a.dart'` does.
    QList<QRegularExpressionMatch> matches(const QRegularExpression& pattern) const;
    bool contains(const QRegularExpression& pattern) const { return !matches(pattern).isEmpty(); }
    /// The text with each of those matches rewritten.
    QString replaced(const QRegularExpression& pattern, const Rewrite& rewrite) const;

    /// The other bracket of the call, list or block that opens or closes here; -1 when there is none.
    qsizetype partner(qsizetype bracket) const { return m_partners.value(bracket, -1); }
    /// The innermost bracket that is open at this position; -1 at the top level.
    qsizetype enclosing(qsizetype position) const;
    /// Where the argument or element at this position ends: at its comma, or at the bracket that closes the list.
    qsizetype endOfArgument(qsizetype position) const;
    /// The number of brackets without a partner.
    qsizetype imbalance() const { return m_imbalance; }

private:
    void pairBrackets();

    QString m_text;
    Syntax m_syntax;
    std::vector<CharacterKind> m_kinds;
    QString m_code;
    QHash<qsizetype, qsizetype> m_partners;
    qsizetype m_imbalance = 0;
};
