#pragma once

#include "codegen/design/screens/ScreenPattern.h"

struct ScreenDesignResult
{
    QList<ScreenDefinition> screens = {};
    std::optional<ScreenPattern> matchedPattern = {}; ///< empty if a model designed the screens
    QString primaryModel = QStringLiteral("Item");    ///< the entity that a pattern's screens are about
};
