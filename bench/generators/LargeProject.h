#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "codegen/stack/Stack.h"

/// A data model with `count` entities. Each has fields of several types and two relations.
inline QList<EntityDefinition> manyThings(qint64 count)
{
    using namespace Qt::StringLiterals;
    QString outline = u"DATA MODELS:\n"_s;
    for (int number = 0; number < count; ++number)
        outline +=
            u"- Thing%1: title (string), price (number), due (date), first (Thing0), parts ([Thing1])\n"_s.arg(number);
    return EntityDefinition::parseFromText(outline);
}

/// The stack on a computer that doesn't have its tools, so a run only writes files.
template <typename Base> struct WithoutTools : Base
{
    using Base::Base;
    Task<ToolCheck> checkTools(std::stop_token) override
    {
        co_return {.name = QStringLiteral("Node.js"), .missingForValidation = QStringLiteral("no node")};
    }
};
