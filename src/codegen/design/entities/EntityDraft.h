#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// An entity as a reply or a job file has it. Types can be resolved only once all entities have been read.
struct EntityDraft
{
    struct Field
    {
        QString name;
        QString type;
        std::optional<bool> isRequired = {};
        QString label = {};
    };

    QString name;
    QString pluralName = {};
    QList<Field> fields = {};
    QString label = {};
    QString firstPlural = {};

    /// Turns names into identifiers and resolves the types. Leaves out `id` (which every record has), duplicate names,
    /// and whatever has no name or no fields. Anything in the `earlier` model keeps its spelling, and its plural and
    /// label unless there are new ones.
    static QList<EntityDefinition> finalize(QList<EntityDraft> drafts, bool withLogins,
                                            const QList<EntityDefinition>& earlier);
};
