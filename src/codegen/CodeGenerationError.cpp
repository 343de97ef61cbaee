#include "codegen/CodeGenerationError.h"

namespace {
constexpr QStringView prefixes[] = {u"Invalid AI response: ", u"Context window exceeded: ", u"Build failed: ",
                                    u"Connection failed: ",   u"Missing prerequisite: ",    u""};
}

CodeGenerationError::CodeGenerationError(Kind kind, const QString& message)
    : Error(prefixes[int(kind)].toString() + message), kind(kind)
{
}

CodeGenerationError CodeGenerationError::cancelled()
{
    return {Kind::stopped, QStringLiteral("Cancelled by user")};
}
