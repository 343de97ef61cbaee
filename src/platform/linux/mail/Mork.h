#pragma once

#include <optional>
#include <QHash>
#include <QSet>

/// An index of Thunderbird's, in the text format Mork: tables of rows, behind which all later changes are appended.
class Mork
{
public:
    struct Cell
    {
        QByteArrayView column;
        QByteArrayView value; ///< as it stands in the file
    };
    /// Of the cells of a column the last one counts.
    class Row : public QList<Cell>
    {
    public:
        /// Empty where it has no such cell.
        QByteArray value(QByteArrayView column) const;
    };

    /// Nothing when the text is damaged or cut off. A change at its end that is only half written doesn't count.
    static std::optional<Mork> read(const QByteArray& text);

    /// The rows of all tables of this kind, by their numbers. They live as long as this object.
    QHash<quint32, Row> rows(QByteArrayView kind) const;

private:
    explicit Mork(const QByteArray& text);

    using Names = QHash<quint32, QByteArrayView>;
    using Id = std::pair<QByteArrayView, quint32>; ///< a scope, and a number in it
    struct Table
    {
        QByteArrayView kind;
        QSet<Id> rows;
    };

    char next();
    void take(char expected);
    bool takeIf(char wanted);
    QByteArrayView takeWhile(int (*isPart)(int));
    quint32 takeNumber();
    QByteArrayView takeName();
    QByteArrayView takeText();
    Id takeId(QByteArrayView usualScope);
    Cell takeCell();

    void readNames();
    Id readRow(QByteArrayView usualScope);
    void readProperties(Table& table);
    void readTable();
    void readMark();

    const QByteArray m_text;
    qsizetype m_place = 0;
    Names m_columns; ///< those of scopes and kinds, too
    Names m_values;
    QHash<Id, Row> m_rows;
    QHash<Id, Table> m_tables;
};
