#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// What people call the records of an entity, because IDs mean nothing to them.
struct RecordNaming
{
    /// The first group makes up the name. If records still have the same name, the next groups are added one by one,
    /// such as a serial number or a wine's year. An empty group means that the remaining duplicates are fine.
    QList<QStringList> fields;
    /// The entity that the first field refers to, if records are named after the record in that field. Otherwise empty.
    QString nameSource;

    static RecordNaming of(EntityDefinition entity, const QList<EntityDefinition>& entities, bool isOnBoard);
};
