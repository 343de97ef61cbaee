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

/// The name in stored facts and in models' answers: "techStack".
QString rawValue(MemoryCategory category);
std::optional<MemoryCategory> memoryCategoryFrom(QStringView rawValue);
QString displayName(MemoryCategory category);
