#pragma once

#include "codegen/request/GenerationOptions.h"
#include "generators/mobile/repair/Syntax.h"

/// The names and patterns in which the mobile frameworks differ.
struct MobileTraits
{
    MobileFramework framework;
    QStringView folder; ///< below resources/generators/mobile
    Syntax syntax;
    QStringView label;           ///< the framework's name in prompts
    QStringView elements;        ///< what screens are built from: "widgets"
    QStringView exampleElements; ///< elements that show a list, as an example for the model
    QStringView screenSuffix;    ///< at the end of screen names
    QStringView modelsPath;      ///< where the prompts say that models belong
    QStringView servicesPath;    ///< where the prompts say that services belong
    QStringView serviceCall;     ///< how the prompts write a call to a service
    bool namesCompetitors;       ///< whether the prompt for the data model mentions similar apps
    QStringView statePattern;    ///< its groups match the state variables of a skeleton
    QStringView handlerPattern;  ///< its groups match the handlers of a skeleton
    /// Matches up to the opening brace of whatever builds the user interface, if that's a member of a type.
    QStringView buildPattern = {};

    static const MobileTraits& of(MobileFramework framework);
};
