#include "codegen/CodeGenerationError.h"

#include "base/EnumTable.h"

namespace {
constexpr auto prefixes = enumTable<CodeGenerationError::Kind, QStringView>({
    {CodeGenerationError::Kind::invalidResponse, u"Invalid AI response: "},
    {CodeGenerationError::Kind::contextWindowExceeded, u"Context window exceeded: "},
    {CodeGenerationError::Kind::buildFailed, u"Build failed: "},
    {CodeGenerationError::Kind::connectionFailed, u"Connection failed: "},
    {CodeGenerationError::Kind::missingPrerequisite, u"Missing prerequisite: "},
    {CodeGenerationError::Kind::stopped, u""},
});
}

CodeGenerationError::CodeGenerationError(Kind kind, const QString& message)
    : Error(prefixes[int(kind)].toString() + message), kind(kind)
{
}

CodeGenerationError CodeGenerationError::cancelled()
{
    return {Kind::stopped, QStringLiteral("Cancelled by user")};
}
