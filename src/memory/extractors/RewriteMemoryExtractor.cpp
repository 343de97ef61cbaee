/*
 * Turns repeated rewriting into facts. Named styles and the user's own instructions are counted
 * separately, and a fact is saved when a count reaches its threshold. While learning isn't
 * possible, uses aren't counted either.
 */
#include "memory/extractors/RewriteMemoryExtractor.h"

#include "memory/extractors/UseCounter.h"
#include "memory/UserMemoryMaintenance.h"

#include <QCryptographicHash>

using namespace Qt::StringLiterals;
using UserMemoryMaintenance::saveWithDedup;

namespace {
void recordCustomInstruction(const QString& instruction)
{
    // Use a hash, because the counters in the settings aren't encrypted, and an instruction can contain anything.
    const QString digest =
        QString::fromLatin1(QCryptographicHash::hash(instruction.toUtf8(), QCryptographicHash::Sha256).toHex());
    // The check for an empty instruction comes first, so that rewriting without one isn't counted.
    // Comparing with `==` saves the fact at the third use and not at each later one.
    if (!instruction.isEmpty() && countUse(u"userMemory.rewriteCustomInstructions"_s, digest) == 3)
        saveWithDedup(u"Custom rewrite instruction: '%1'"_s.arg(instruction), MemoryCategory::writingStyle);
}
} // namespace

void RewriteMemoryExtractor::recordAction(const RewriteAction& action)
{
    if (!UserMemoryMaintenance::canLearn())
        return;
    if (countUse(u"userMemory.rewriteCounters"_s, action.name() + u"|universal"_s) == 5)
        saveWithDedup(u"Frequently uses '%1' rewrite style"_s.arg(action.name()), MemoryCategory::preference);
    // Trimmed, because a stray space would give another hash and thus a separate count.
    recordCustomInstruction(action.instruction.trimmed());
}
