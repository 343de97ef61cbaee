#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// What is known of the project before its files are written. The planning stages fill it, stacks read it.
struct ProjectDesign
{
    const CodeGenerationRequest request;           ///< as it was ordered
    QString requirements = request.problemSolving; ///< the user's description, and what planning has made of it
    QString modelDesign = {};
    QString architecture = {};
    QList<EntityDefinition> entities = request.approvedEntities;
    QList<ScreenDefinition> screens = request.approvedScreens;
};
