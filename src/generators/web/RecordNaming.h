#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// What people call the records of an entity, since their ids say nothing.
struct RecordNaming
{
    /// The first ones make the name. Then follow, one by one, those that may tell records of the same name apart: a
    /// serial number, a wine's year. An empty group ends that where records may have the same name.
    QList<QStringList> fields;
    /// The entity that the first field refers to, if its records lend their names.
    QString lender;

    static RecordNaming of(const EntityDefinition& entity, const QList<EntityDefinition>& entities);
};
