#pragma once

#include "memory/UserMemoryFact.h"

class UserMemoryStore;

/// Keeps the memory small and reliable.
namespace UserMemoryMaintenance {
/// Whether memory is turned on and the stored facts have been read. Until then, there's no way to know whether a fact
/// is new.
bool canLearn();

/// Adds a fact, unless it may contain a secret. If a known fact of the same category already says the same, reinforces
/// that one instead. If the new fact says more, the known one gets the new content.
void saveWithDedup(const QString& content, MemoryCategory category, const std::optional<QString>& appContext = {});

/// Lowers the confidence of facts that haven't been observed for a long time, deactivates and deletes weak ones, and
/// keeps no more than the settings allow.
void runMaintenance(UserMemoryStore& store);

/// Runs maintenance once, as soon as the facts can be read. If the user has never used memory, the keyring isn't
/// opened.
void runAtStart();
} // namespace UserMemoryMaintenance
