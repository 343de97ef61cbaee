#pragma once

#include "base/text/Text.h"
#include "memory/MemoryCategory.h"

#include <QDateTime>
#include <QUuid>

/// A short statement that Quorin has learned about the user.
struct UserMemoryFact
{
    QUuid id = QUuid::createUuid();
    MemoryCategory category = MemoryCategory::preference;
    QString content = {};                   ///< a sentence for prompts: "Uses Rust at work"
    std::optional<QString> appContext = {}; ///< the fact only applies to the `TextFormat` with this name, if set
    double confidence = 0.4;                ///< from 0 to 1; increases with repetition, and decreases with age
    qint64 observationCount = 1;
    QDateTime firstObserved = QDateTime::currentDateTimeUtc();
    QDateTime lastObserved = firstObserved;
    std::optional<QDateTime> lastUsed = {}; ///< the last time the fact was part of a prompt
    bool isActive = true;                   ///< inactive facts are kept and shown, but aren't used in prompts

    bool operator==(const UserMemoryFact&) const = default;

    qsizetype estimatedTokens() const { return std::max<qsizetype>(1, characterCount(content) / 4); }
};
