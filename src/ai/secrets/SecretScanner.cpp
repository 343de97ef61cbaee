#include "ai/secrets/SecretScanner.h"

#include "ai/secrets/PasswordPatterns.h"
#include "base/Log.h"

#include <cstring>
#include <re2/re2.h>

using namespace Qt::StringLiterals;

namespace {

/// Whether this isn't a secret after all: a placeholder in an example or in code, or something else that follows a word
/// such as "password", like a date, a price, a phone number, a file, or a link. In Italian, "una parola" is a word; in
/// English, a "password reset" is a reset; and in Greek, orders and customers have a "κωδικός", too.
bool isPlaceholder(re2::StringPiece secret)
{
    static const auto* const placeholder = new RE2(
        R"((?i)(?:x{8}|^(?:forg[eo]t|lost|oublié|olvidé) .*|\s(?:aes|argon|base|iso|latin|md|pbkdf|sha|utf)-?[0-9]{1,5}(?:id)?|\s12345[0-9]*|)"
        R"(\s(?:[0-9]{1,5}(?:[.,/-][0-9]{1,7}){1,2}|[+0][0-9/-]{8,}|[\w-]+\.[a-z]{3,4}|)"
        R"((?:https?://|(?:[\w-]+\.)+[a-z]{2,}/)\S+)|)"
        R"(parola: [0-9]+|^api (?:call|error|request)\pL*\W+\S+|^(?:passw(?:or)?d|κωδικός) (?-i:\p{Ll}{5})[^:]*: \S+|)"
        R"((?:[:=>]|\s(?:by|password)\s)[\s"'\\]*(?:change.?me|example|guest|pass|passwd|password|postgres|pwd|root|secret)"
        R"(|false|true|your[a-z_-]*|[a-z_-]+(?:_password|[_-]here)|[a-z_]+(?:\.[a-z_]+)+)"
        R"(|\w+(?:\|[\w:,]+)+))[.@,;]?[\s"'`\\]?$)");
    return RE2::PartialMatch(secret, *placeholder);
}

/// Whether a program generated the password for a link. Such a password isn't a secret: "https://…?pwd=…", or the
/// password below the meeting number in an invitation.
bool isGeneratedForLink(re2::StringPiece text, size_t from)
{
    constexpr size_t maxLinkLength = 4000;
    constexpr size_t invitation = 1000;
    const auto textBefore = [&](size_t size) { return text.substr(from - std::min(from, size), std::min(from, size)); };
    static const auto* const link =
        new RE2(R"((?:https?://|(?:^|[\s"'<>(\[])[\w-]+\.[\w.-]+/)[^\s"'<>]*[?&][\w.%;-]*$)");
    static const auto* const number = new RE2(R"([0-9]{3,4}(?: [0-9]{2,4}){2,3}(?:\\[nr]|[^\pL0-9])+[\pL ]*$)");
    static const auto* const service = new RE2(R"((?i:zoom|webex|microsoft teams|teams\.(?:live|microsoft)\.com))");
    return RE2::PartialMatch(textBefore(maxLinkLength), *link) ||
           (RE2::PartialMatch(textBefore(invitation), *number) &&
            (RE2::PartialMatch(textBefore(invitation), *service) ||
             RE2::PartialMatch(text.substr(from, invitation), *service)));
}

/// Whether this is in the link that ends a newsletter. Its token only identifies the subscriber.
bool isForUnsubscribing(re2::StringPiece text, size_t from)
{
    constexpr size_t maxLinkLength = 500;
    const size_t length = std::min(from, maxLinkLength);
    static const auto* const link =
        new RE2(R"((?i)https?://[^\s"'<>]*(?:unsubscribe|opt-?out|preferences)[^\s"'<>]*$)");
    return RE2::PartialMatch(text.substr(from - length, length), *link);
}

/// Some patterns also match the character after a secret. Remove it, so that the same secret is recognized
/// elsewhere.
QString withoutEnd(re2::StringPiece secret)
{
    while (secret.size() > 1 && std::strchr(" \t\r\n\"'`\\<", secret.data()[secret.size() - 1]))
        secret.remove_suffix(1);
    return QString::fromUtf8(secret.data(), qsizetype(secret.size()));
}

struct Match
{
    const char* begin;
    const char* end;
    DetectedSecret secret;
};

/// Adds a match. If two matches overlap, the one that begins later wins: "slackToken = xoxb-…" is a Slack token.
void addMatch(QList<Match>& matches, const Match& match)
{
    const auto overlapping = std::ranges::find_if(
        matches, [&](const Match& other) { return match.begin < other.end && other.begin < match.end; });
    if (overlapping == matches.end())
        matches.append(match);
    else if (overlapping->begin < match.begin)
        *overlapping = match;
}

} // namespace

const SecretScanner& SecretScanner::shared()
{
    static const auto* const instance = new SecretScanner(wellKnownSecrets());
    return *instance;
}

SecretScanner::SecretScanner(const SecretPatterns& patterns)
{
    std::string any;
    for (auto pattern = patterns.begin(); pattern != patterns.end(); ++pattern) {
        const std::string source = pattern.value().toStdString();
        auto expression = std::make_unique<RE2>(source, RE2::Quiet);
        if (!expression->ok() || RE2::FullMatch("", *expression)) {
            const QString reason =
                expression->ok() ? u"it matches empty text"_s : QString::fromStdString(expression->error());
            logLine(u"The pattern for the secret \"%1\" can't be used: %2"_s.arg(pattern.key(), reason));
            continue;
        }
        any += (any.empty() ? "(?:" : "|(?:") + source + ")";
        m_patterns.push_back({pattern.key(), std::move(expression), pattern.value().startsWith(wordStart)});
    }
    RE2::Options options(RE2::Quiet);
    options.set_max_mem(32 << 20); // with less memory, RE2 keeps discarding its states, and takes three times as long
    m_anyPattern = std::make_unique<RE2>(any, options);
}

SecretScanner::~SecretScanner() = default;

QList<DetectedSecret> SecretScanner::scan(const QString& text) const
{
    const QByteArray bytes = text.toUtf8();
    const re2::StringPiece all(bytes.constData(), size_t(bytes.size()));
    // Patterns that work separately can be too large when they're combined.
    if (m_patterns.empty() || (m_anyPattern->ok() && !RE2::PartialMatch(all, *m_anyPattern)))
        return {};

    // Limits the work, because a pattern may read the rest of the text for each match.
    constexpr int maxPerType = 100;
    QList<Match> matches;
    for (const auto& [type, expression, hasWordStart] : m_patterns) {
        re2::StringPiece groups[2];
        auto& [found, before] = groups;
        size_t from = 0;
        for (int count = 0; count < maxPerType; ++count) {
            if (!expression->Match(all, from, all.size(), RE2::UNANCHORED, groups, hasWordStart ? 2 : 1) ||
                found.empty())
                break;
            from = size_t(found.end() - all.begin());
            found.remove_prefix(before.size());
            const size_t start = size_t(found.data() - all.data());
            const bool isInLink = type == PasswordPatterns::type ? isGeneratedForLink(all, start)
                                                                 : type == u"API key" && isForUnsubscribing(all, start);
            if (!isInLink && !isPlaceholder(found))
                addMatch(matches, {found.begin(), found.end(), DetectedSecret::of(type, withoutEnd(found))});
        }
    }
    QList<DetectedSecret> secrets;
    for (const Match& match : std::as_const(matches))
        secrets.append(match.secret);
    return secrets;
}
