#pragma once

#include "codegen/request/GenerationOptions.h"
#include "generators/mobile/repair/Syntax.h"

/// The words in which the mobile frameworks differ.
struct MobileTraits
{
    MobileFramework framework;
    QStringView folder; ///< below resources/generators/mobile
    Syntax syntax;
    QStringView label;           ///< as design prompts call it
    QStringView elements;        ///< what screens are built from: "widgets"
    QStringView exampleElements; ///< for the design of a list
    QStringView screenSuffix;    ///< that the names of screens end with
    QStringView modelsPath;
    QStringView servicesPath;
    QStringView serviceCall;
    bool namesCompetitors;
    QStringView statePattern;   ///< its groups are the state variables of a skeleton
    QStringView handlerPattern; ///< its groups are the handlers of a skeleton
    /// Up to the opening brace of what makes the user interface, where that is a member of a type.
    QStringView buildPattern = {};

    static const MobileTraits& of(MobileFramework framework);
};
