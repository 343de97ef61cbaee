#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// What people call the records of an entity, because ids mean nothing to them.
struct RecordNaming
{
    /// The first group makes up the name. After it, one by one, come fields that may distinguish records
    /// with the same name, such as a serial number or a wine's year. An empty group ends the search if
    /// records may have the same name.
    QList<QStringList> fields;
    /// The entity that the first field refers to, if its records lend their names.
    QString lender;

    static RecordNaming of(const EntityDefinition& entity, const QList<EntityDefinition>& entities);
};
