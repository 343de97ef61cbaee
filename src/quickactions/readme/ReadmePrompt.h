#pragma once

#include "quickactions/readme/ProjectInfo.h"

QString buildReadmePrompt(const ProjectInfo& project);
