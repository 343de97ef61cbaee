#pragma once

#include "codegen/request/GenerationOptions.h"

/// The user's first choice, which determines all other pages.
enum class GenerationType { app, script };

constexpr GenerationType generationTypeOf(AppType type)
{
    return type == AppType::script ? GenerationType::script : GenerationType::app;
}

/// Returns the translation of the text ID for this type.
inline QString textFor(AppType type, const char* appTextId, const char* scriptTextId)
{
    return qtTrId(type == AppType::script ? scriptTextId : appTextId);
}
