#pragma once

#include <optional>
#include <QString>

enum class MemoryCategory {
    writingStyle,
    emailSignature,
    greeting,
    techStack,
    preference,
    contactName,
    terminology,
    workflow
};

/// As it is stored, and as a model names it: "techStack".
QString rawValue(MemoryCategory category);
std::optional<MemoryCategory> memoryCategoryFrom(QStringView rawValue);
QString displayName(MemoryCategory category);
