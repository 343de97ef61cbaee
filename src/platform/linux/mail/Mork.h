#pragma once

#include <optional>
#include <QHash>
#include <QSet>

/// One of Thunderbird's index files, in the text format Mork. It has tables of rows, followed by all later changes.
class Mork
{
public:
    struct Cell
    {
        QByteArrayView column;
        QByteArrayView value; ///< as written in the file
    };
    /// If a column has several cells, the last one wins.
    class Row : public QList<Cell>
    {
    public:
        /// Empty if the row has no cell in this column.
        QByteArray value(QByteArrayView column) const;
    };

    /// Returns nothing if the text is damaged or cut off. Ignores an unfinished change at its end.
    static std::optional<Mork> read(const QByteArray& text);

    /// The rows of all tables of this kind, by number. They're valid as long as this object exists.
    QHash<quint32, Row> rows(QByteArrayView kind) const;

private:
    explicit Mork(const QByteArray& text);

    using Names = QHash<quint32, QByteArrayView>;
    using Id = std::pair<QByteArrayView, quint32>; ///< a scope, and a number within it
    struct Table
    {
        QByteArrayView kind;
        QSet<Id> rows;
    };

    char peek();
    void take(char expected);
    bool takeIf(char expected);
    QByteArrayView takeWhile(int (*matches)(int));
    quint32 takeNumber();
    QByteArrayView takeName();
    QByteArrayView takeText();
    Id takeId(QByteArrayView defaultScope);
    Cell takeCell();

    void readNames();
    Id readRow(QByteArrayView defaultScope);
    void readProperties(Table& table);
    void readTable();
    void readGroupMarker();

    const QByteArray m_text;
    qsizetype m_position = 0;
    Names m_columns; ///< also the names of scopes and kinds
    Names m_values;
    QHash<Id, Row> m_rows;
    QHash<Id, Table> m_tables;
};
