#pragma once

#include "memory/UserMemoryFact.h"

class UserMemoryStore;

/// Keeps the memory small and believable.
namespace UserMemoryMaintenance {
/// Memory is on, and its facts can be read: until then a known one couldn't be told from a new one.
bool canLearn();

/// Adds the statement, or reinforces the fact of its category that contains it or is contained in it.
void saveWithDedup(const QString& content, MemoryCategory category, const std::optional<QString>& appContext = {});

/// Lowers the confidence of what hasn't been observed for long, switches off and deletes weak facts, and keeps no more
/// than the settings allow.
void runMaintenance(UserMemoryStore& store);

/// One pass over the shared store, as soon as it can be read. Who has never used memory is spared the keyring.
void runAtStart();
} // namespace UserMemoryMaintenance
