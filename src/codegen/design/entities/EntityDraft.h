#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// An entity as it was written. What its types mean is known only when all entities have been read.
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

    /// Makes names identifiers and reads the types. Left out are `id`, which every record has, whatever has no name or
    /// that of one before it, and entities without fields. What the `earlier` model has keeps its spelling, and its
    /// plural and label until there are others.
    static QList<EntityDefinition> settle(QList<EntityDraft> drafts, bool withLogins,
                                          const QList<EntityDefinition>& earlier);
};
