#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// What people call the records of an entity, because IDs mean nothing to them.
struct RecordNaming
{
    /// The first group makes up the name. If records still have the same name, the next groups are added one by one,
    /// such as a serial number or a wine's year.
    /// An empty group means that the remaining duplicates are fine.
    QList<QStringList> fields;
    /// Set if the first field refers to another entity, and records go by the name of the record that it refers to.
    QString nameSource;

    static RecordNaming of(const EntityDefinition& entity, const QList<EntityDefinition>& entities);
};
