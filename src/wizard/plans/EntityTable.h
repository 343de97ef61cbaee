#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "ui/table/RecordTable.h"

/// A data model: each entity's name with its fields below it. Handles long lists, because only visible rows cost time.
class EntityTable : public RecordTable
{
public:
    enum class Detail {
        plain, ///< types as in the generated code, where a reference is a number
        full,  ///< types as they were designed, and a mark on fields that the template needs
    };

    explicit EntityTable(Detail detail);

    void setEntities(const QList<EntityDefinition>& entities);

private:
    using Row = std::array<TableCell, 3>;

    Row rowOf(const FieldDefinition& field) const;

    const Detail m_detail;
    QList<Row> m_rows;
};
