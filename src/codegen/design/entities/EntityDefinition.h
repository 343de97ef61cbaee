#pragma once

#include "codegen/design/entities/FieldType.h"

#include <optional>
#include <QJsonArray>
#include <QList>

struct FieldDefinition
{
    QString name;
    FieldType type = {};
    bool isRequired = true;
    bool requiredByTemplate = false;   ///< added because the chosen web template needs it
    std::optional<int> maxLength = {}; ///< of text, in characters
    bool isLongText = false;           ///< can have several lines
    QString label = {};                ///< what people call the field, if that isn't its name

    /// What people see above the field's values.
    QString shownLabel() const;

    bool operator==(const FieldDefinition&) const = default;
};

/// A kind of record that the generated project stores, such as Task or BlogPost. The functions below return valid names
/// that are unique regardless of letter case. Every reference leads to an entity in the list, to one of the `earlier`
/// ones (and keeps its spelling), or, `withLogins`, to the built-in user. Anything that can't be read is left out.
struct EntityDefinition
{
    QString name;
    QString pluralName;
    QList<FieldDefinition> fields;
    QString label = {};       ///< what people call such a record, if that isn't `name`
    QString firstPlural = {}; ///< the plural before a new label changed it; lists may be named after it

    bool operator==(const EntityDefinition&) const = default;

    /// The built-in user: what logins store about an account.
    static const EntityDefinition& authUser();
    /// Whether this is the account of a login, and not just any entity called User.
    bool isAuthUserEntity() const;
    /// The plural as a heading: "Cleaning duties" for CleaningDuties. A plural with its own spaces stays as it is.
    QString pluralLabel() const;

    using List = QList<EntityDefinition>;
    /// Reads objects with `name`, `pluralName`, `firstPlural`, `label`, and `fields`. A text field that is named after
    /// an entity becomes a reference to that entity.
    static List listFrom(const QJsonArray& entities, bool withLogins = false, const List& earlier = {});
    /// Reads a reply that has such objects in a list called "entities", even with prose and code fences around it.
    static List parseFromJSON(const QString& reply, bool withLogins = false, const List& earlier = {});
    /// Reads the outline below the heading "DATA MODELS": "- Task: title (string), notes (text, optional)".
    static List parseFromText(const QString& reply, bool withLogins = false, const List& earlier = {});
};
