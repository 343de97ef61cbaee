#pragma once

#include "codegen/request/GenerationOptions.h"
#include "generators/mobile/repair/Syntax.h"

/// The words in which the mobile frameworks differ.
struct MobileTraits
{
    QStringView folder; ///< below resources/generators/mobile
    Syntax syntax;
    QStringView label;        ///< as design prompts call it
    QStringView elements;     ///< what screens are built from: "widgets"
    QStringView screenSuffix; ///< that the names of screens end with
    QStringView modelsPath;
    QStringView servicesPath;
    QStringView serviceCall;
    bool namesCompetitors;
    QStringView statePattern;   ///< its groups are the state variables of a skeleton
    QStringView handlerPattern; ///< the same for its handlers

    static const MobileTraits& of(MobileFramework framework);
};
