#pragma once

#include <functional>
#include <QByteArray>
#include <QHash>
#include <QString>

/// What is selected in an application.
struct Selection
{
    enum class Kind {
        text,
        formatted, ///< with a picture, a link, a table, or a comment
        cells,
        tableCells, ///< in a word processor, which would paste the text into each of them
    };
    /// How text can replace selected cells. It has a line for each row, with tabs between the cells.
    struct CellReplacement
    {
        QHash<QString, QByteArray> contents; ///< what to paste. Empty if the text doesn't fit, or would only replace
                                             ///< numbers or formulas
        bool isComplete = true; ///< false if numbers or formulas stay as they are, although the text has something else
    };

    Selection(QString selected = {}) : text(std::move(selected)) {}

    bool isEmpty() const { return text.isEmpty(); }
    bool isBlank() const { return text.trimmed().isEmpty(); }
    /// Several cells may have the same text.
    bool operator==(const Selection& other) const { return text == other.text && range == other.range; }

    QString text;          ///< empty if nothing is selected, or only empty cells
    bool isUnread = false; ///< something may be selected that the program hasn't copied
    Kind kind = Kind::text;
    QByteArray range;      ///< where the cells are, if that's known
    bool isList = false;   ///< only items of a list, in a program that pastes several lines into a single one
    bool isSecret = false; ///< the program asks others not to store what it copies, as browsers do in private windows
    /// By default, the cells can't be replaced.
    std::function<CellReplacement(const QString& text)> replaceCells = [](const QString&) { return CellReplacement(); };
};
