#pragma once

#include "ai/secrets/DetectedSecret.h"
#include "ai/secrets/SecretPatterns.h"

#include <memory>
#include <QList>
#include <vector>

namespace re2 {
class RE2;
}

/// Finds secrets by their shape. The time it takes grows with the length of the text alone, whatever the text and the
/// patterns are.
class SecretScanner
{
public:
    /// Knows the well-known secrets.
    static const SecretScanner& shared();

    /// A pattern that can't be used is logged and left out.
    explicit SecretScanner(const SecretPatterns& patterns);
    ~SecretScanner();

    /// One entry for each place, but no more than a hundred of a type.
    QList<DetectedSecret> scan(const QString& text) const;

private:
    struct Pattern
    {
        QString type;
        std::unique_ptr<re2::RE2> expression;
        bool hasWordStart;
    };
    std::vector<Pattern> m_patterns;
    std::unique_ptr<re2::RE2> m_anyPattern; ///< tells in one pass that there is nothing, as nearly always
};
