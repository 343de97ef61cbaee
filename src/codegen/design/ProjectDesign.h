#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// What is known about the project before its files are written. Planning fills in the design, and stacks read it.
struct ProjectDesign
{
    const CodeGenerationRequest request;           ///< as the user made it
    QString requirements = request.problemSolving; ///< the user's description, expanded by the planning
    QString modelDesign = {};
    QString architecture = {};
    QList<EntityDefinition> entities = request.approvedEntities;
    QList<ScreenDefinition> screens = request.approvedScreens;
    QList<EntityDefinition> proposedEntities = {}; ///< `entities`, before added fields became optional
};
