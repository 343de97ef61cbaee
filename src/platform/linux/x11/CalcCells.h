#pragma once

#include "platform/Pasteboard.h"

#include <map>
#include <QMimeData>
#include <QSet>

/// Cells that LibreOffice Calc has copied, and how to replace them one by one. In Gnumeric, only a single cell can be
/// replaced.
class CalcCells
{
public:
    struct Place
    {
        int row = 1;
        int column = 1;

        auto operator<=>(const Place&) const = default;
    };

    CalcCells() = default;
    explicit CalcCells(const QMimeData& copy);

    /// Whether the copy is from Calc or Gnumeric. Text from a cell that the user is editing doesn't count.
    static bool areIn(const QMimeData& copy);
    /// Adds a format in which Calc pastes several lines without asking how to import them. If the text ends with a line
    /// break, each line gets its own cell. Otherwise, all of them are for a single cell, and don't replace those below.
    /// Phone numbers also get a format, in which they keep all digits.
    static Pasteboard::Contents withFormatForLines(Pasteboard::Contents contents);

    /// Calc replaces formulas with their results when another program restores what it has copied. If the copy still
    /// has the formulas in HTML, this leaves out the formats that Calc prefers.
    static Pasteboard::Contents withFormulas(Pasteboard::Contents contents);

    /// The sheet and the selected cells, such as "List.B2:D6". In Gnumeric, only where they begin.
    QByteArray range() const { return m_range; }
    /// Whether there are empty cells between the others.
    bool hasGaps() const;
    /// If there are gaps, whether the user may have selected cells that aren't next to each other. Calc copies those in
    /// between as if they were empty, but only offers a whole range as the primary selection.
    bool mayBeApart(const QString& primarySelection) const;
    Selection::CellReplacement replacedBy(const QString& text) const;

private:
    enum class Kind { text, number, formula };

    /// `content` is the XML of a document in which the selected cells are in the same place as in the original.
    void noteFormulasAndHiddenRows(const QByteArray& content, Place start);

    QString m_text;
    QByteArray m_range;
    std::map<Place, Kind> m_kinds; ///< of the cells that aren't empty, by their place in the selection
    QSet<int> m_hiddenRows;
    bool m_isInGnumeric = false;  ///< which pastes lines and tables over the cells below without asking
    bool m_isInseparable = false; ///< Gnumeric replaces whole ranges, and fills them with copies of a single text
    // Calc leaves out the empty cells around the others when it copies text.
    Place m_first;
    Place m_last;
};
