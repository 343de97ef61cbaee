#pragma once

#include <map>
#include <QString>

/// Changes to source code. All positions refer to the original text. If two changes overlap, only the one that begins
/// first is made.
class Edits
{
public:
    void replace(qsizetype start, qsizetype end, const QString& text) { m_edits.insert({{start, end}, text}); }
    /// Several insertions at one position appear in the order of the calls.
    void insert(qsizetype position, const QString& text) { m_edits[{position, position}] += text; }

    QString appliedTo(const QString& text) const;

private:
    std::map<std::pair<qsizetype, qsizetype>, QString> m_edits;
};
