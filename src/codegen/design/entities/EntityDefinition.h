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
    std::optional<int> maxLength = {}; ///< of a text, in characters
    bool isLongText = false;           ///< people write several lines there
    QString label = {};                ///< what people call it, where that isn't its name

    bool operator==(const FieldDefinition&) const = default;
};

/// A kind of thing that the generated project stores, such as Task or BlogPost. In a list that was read, the
/// names of entities and fields are identifiers that differ in more than letter case, and every reference leads to one
/// of its entities or of the `earlier` ones, whose spelling it keeps, or, `withLogins`, to the built-in user. What
/// can't be read is left out.
struct EntityDefinition
{
    QString name;
    QString pluralName;
    QList<FieldDefinition> fields;
    QString label = {};       ///< what people call one of them, where that isn't its name
    QString firstPlural = {}; ///< before another word changed it: lists may be named after it

    bool operator==(const EntityDefinition&) const = default;

    /// The built-in user: what logins store of an account.
    static const EntityDefinition& authUser();
    /// The account of a login, as opposed to any entity that is called User.
    bool isAuthUserEntity() const;

    using List = QList<EntityDefinition>;
    /// From objects with `name`, `pluralName`, `firstPlural`, `label` and `fields`. A text field that is named like an
    /// entity refers to it.
    static List listFrom(const QJsonArray& entities, bool withLogins = false, const List& earlier = {});
    /// From a reply that holds such a list under the key "entities", perhaps amid words and fences.
    static List parseFromJSON(const QString& reply, bool withLogins = false, const List& earlier = {});
    /// From the outline below a heading "DATA MODELS": "- Task: title (string), notes (text, optional)".
    static List parseFromText(const QString& reply, bool withLogins = false, const List& earlier = {});
};
