#pragma once

#include "base/text/Text.h"
#include "memory/MemoryCategory.h"

#include <QDateTime>
#include <QUuid>

/// One short statement that Quorin has learned about the user.
struct UserMemoryFact
{
    QUuid id = QUuid::createUuid();
    MemoryCategory category = MemoryCategory::preference;
    QString content = {};                   ///< in the words that go into prompts
    std::optional<QString> appContext = {}; ///< the name of the `TextFormat` that it is for; none: for all
    double confidence = 0.4;                ///< from 0 to 1: raised by repetition, lowered by age
    qint64 observationCount = 1;
    QDateTime firstObserved = QDateTime::currentDateTimeUtc();
    QDateTime lastObserved = firstObserved;
    std::optional<QDateTime> lastUsed = {}; ///< in a prompt
    bool isActive = true;                   ///< an inactive one is kept and shown, and goes into no prompt

    bool operator==(const UserMemoryFact&) const = default;

    qsizetype estimatedTokens() const { return std::max<qsizetype>(1, characterCount(content) / 4); }
};
