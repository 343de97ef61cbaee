#include "generators/backend/BackendTraits.h"

#include "codegen/names/JavaKeywords.h"

bool BackendTraits::reserves(const QString& name) const
{
    return reservedWords.split(u' ').contains(name) ||
           (framework == BackendFramework::java && javaKeywords().contains(name));
}
