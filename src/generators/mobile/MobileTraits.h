#pragma once

#include "codegen/request/GenerationOptions.h"
#include "generators/mobile/repair/Syntax.h"

/// The names and patterns in which the mobile frameworks differ.
struct MobileTraits
{
    MobileFramework framework;
    QStringView folder; ///< below resources/generators/mobile
    Syntax syntax;
    QStringView label;           ///< in prompts about the design
    QStringView elements;        ///< what screens are built from: "widgets"
    QStringView exampleElements; ///< for designing a list
    QStringView screenSuffix;    ///< at the end of screen names
    QStringView modelsPath;
    QStringView servicesPath;
    QStringView serviceCall;
    bool namesCompetitors;
    QStringView statePattern;   ///< its groups match the state variables of a skeleton
    QStringView handlerPattern; ///< its groups match the handlers of a skeleton
    /// Matches up to the opening brace of whatever builds the user interface, if that's a member of a type.
    QStringView buildPattern = {};

    static const MobileTraits& of(MobileFramework framework);
};
