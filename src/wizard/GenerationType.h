#pragma once

#include "codegen/request/GenerationOptions.h"

/// The first choice of an order, which decides on all its other pages.
enum class GenerationType { app, script };

constexpr GenerationType generationTypeOf(AppType type)
{
    return type == AppType::script ? GenerationType::script : GenerationType::app;
}

/// The translation of one of two text ids.
inline QString textFor(AppType type, const char* appTextId, const char* scriptTextId)
{
    return qtTrId(type == AppType::script ? scriptTextId : appTextId);
}
