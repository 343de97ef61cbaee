#pragma once

#include "generators/mobile/repair/CodeScanner.h"

#include <functional>
#include <QRegularExpression>

/// A source in which code, comments, and strings can be told apart. Positions count the text's code units.
class ScannedCode
{
public:
    using Rewrite = std::function<QString(const QRegularExpressionMatch&)>;

    ScannedCode(QString text, Syntax syntax);

    const QString& text() const { return m_text; }
    /// The text with spaces in place of comments and the contents of strings. All positions and
    /// line breaks stay the same.
    const QString& code() const { return m_code; }
    Syntax syntax() const { return m_syntax; }
    CharacterKind kindAt(qsizetype position) const { return m_kinds[size_t(position)]; }

    /// The matches in the text that begin and end in code. They may contain strings, such as `import 'a.dart'`.
    QList<QRegularExpressionMatch> matches(const QRegularExpression& pattern) const;
    bool contains(const QRegularExpression& pattern) const { return !matches(pattern).isEmpty(); }
    /// The text with each of these matches rewritten.
    QString replaced(const QRegularExpression& pattern, const Rewrite& rewrite) const;

    /// The other bracket of the call, list, or block that opens or closes here. -1 if there's none.
    qsizetype matchingBracket(qsizetype bracket) const { return m_partners.value(bracket, -1); }
    /// The innermost bracket that is open at this position, or -1 at the top level.
    qsizetype enclosing(qsizetype position) const;
    /// Where the argument or element at this position ends: at its comma, or at the closing bracket of the list.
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
