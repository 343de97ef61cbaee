#include "ai/secrets/SecretScanner.h"

#include "base/Log.h"

#include <algorithm>
#include <re2/re2.h>

using namespace Qt::StringLiterals;

namespace {
bool isPlaceholder(re2::StringPiece secret)
{
    static const auto* const expression = new RE2(placeholders().toStdString());
    return RE2::PartialMatch(secret, *expression);
}

/// Emails are part of a prompt as JSON.
QByteArray withoutEscapes(const QString& text)
{
    return text.toUtf8().replace("\\n", "\n").replace("\\r", "\n").replace("\\t", "\t").replace("\\\"", "\"");
}
} // namespace

SecretScanner::SecretScanner(const SecretPatterns& patterns)
{
    std::string any;
    for (const auto& [type, pattern, isCertain] : patterns) {
        const std::string source = pattern.toStdString();
        auto expression = std::make_unique<RE2>(source, RE2::Quiet);
        if (!expression->ok()) {
            logLine(u"The pattern for the secret \"%1\" can't be used: %2"_s.arg(
                type, QString::fromStdString(expression->error())));
            continue;
        }
        any += (any.empty() ? "(?:" : "|(?:") + source + ")";
        m_patterns.push_back({type, std::move(expression), isCertain});
    }
    RE2::Options options(RE2::Quiet);
    options.set_max_mem(32 << 20); // with less memory, RE2 keeps discarding its states, and takes three times as long
    m_anyPattern = std::make_unique<RE2>(any, options);
}

SecretScanner::~SecretScanner() = default;

QList<DetectedSecret> SecretScanner::scan(const QString& text) const
{
    const QByteArray bytes = withoutEscapes(text);
    const re2::StringPiece all(bytes.constData(), size_t(bytes.size()));
    // Patterns that work separately can be too large when they're combined.
    if (m_patterns.empty() || (m_anyPattern->ok() && !RE2::PartialMatch(all, *m_anyPattern)))
        return {};

    constexpr int maxPerPattern = 100; // a pattern may read the rest of the text for each match
    QList<re2::StringPiece> found;
    QList<DetectedSecret> secrets;
    for (const auto& [type, expression, isCertain] : m_patterns) {
        re2::StringPiece groups[2];
        const re2::StringPiece& secret = groups[1];
        size_t from = 0;
        for (int count = 0; count < maxPerPattern; ++count) {
            if (!expression->Match(all, from, all.size(), RE2::UNANCHORED, groups, 2) || secret.empty())
                break;
            from = size_t(secret.end() - all.begin());
            // "slackToken = xoxb-…" is a Slack token, and not also an API key.
            const bool isKnown = std::ranges::any_of(found, [&](re2::StringPiece other) {
                return secret.begin() < other.end() && other.begin() < secret.end();
            });
            if (isKnown || (!isCertain && isPlaceholder(secret)))
                continue;
            found << secret;
            secrets << DetectedSecret::of(type, QString::fromUtf8(secret.data(), qsizetype(secret.size())));
        }
    }
    return secrets;
}
