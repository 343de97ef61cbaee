#pragma once

#include "codegen/design/screens/ScreenPattern.h"

struct ScreenDesignResult
{
    QList<ScreenDefinition> screens = {};
    std::optional<ScreenPattern> matchedPattern = {}; ///< none: a model has designed them
    QString primaryModel = QStringLiteral("Item");    ///< the entity that a pattern's screens are about
};
