#pragma once

#include "ai/secrets/DetectedSecret.h"
#include "ai/secrets/SecretPatterns.h"

#include <memory>
#include <vector>

namespace re2 {
class RE2;
}

/// Finds secrets by what they look like. The time it takes only grows with the length of the text, no matter what's in
/// the text and the patterns.
class SecretScanner
{
public:
    /// Patterns that can't be used are logged and skipped.
    explicit SecretScanner(const SecretPatterns& patterns);
    ~SecretScanner();

    /// Returns one entry for each secret in the text, but no more than a hundred for each pattern.
    QList<DetectedSecret> scan(const QString& text) const;

private:
    struct Pattern
    {
        QString type;
        std::unique_ptr<re2::RE2> expression;
        bool isCertain;
    };
    std::vector<Pattern> m_patterns;
    std::unique_ptr<re2::RE2> m_anyPattern; ///< usually shows in a single pass that there aren't any secrets
};
