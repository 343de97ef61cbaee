#include "ai/secrets/CopiedPasswords.h"

#include "ai/secrets/PasswordPatterns.h"

#include <QHash>
#include <QRegularExpression>
#include <set>

using namespace Qt::StringLiterals;

namespace {
struct Password
{
    qsizetype length;
    size_t hash;

    explicit Password(QStringView text) : length(text.size()), hash(qHash(text, QHashSeed::globalSeed())) {}
    auto operator<=>(const Password&) const = default;
};

std::set<Password>& passwords()
{
    static auto* const passwords = new std::set<Password>;
    return *passwords;
}

/// Whether a word can begin or end here.
bool isBoundary(const QString& text, qsizetype position)
{
    return position == 0 || position == text.size() || !text[position - 1].isLetterOrNumber() ||
           !text[position].isLetterOrNumber();
}
} // namespace

bool CopiedPasswords::isPossible(const QString& text)
{
    static const QRegularExpression word(uR"(^\s*(?!\S+@[\w.-]+\.\pL{2,}\s*$|\w+://)(?=\S*\pL)\S+\s*$)"_s);
    return text.contains(word);
}

void CopiedPasswords::add(const QString& text)
{
    static const QRegularExpression ordinary(uR"(^[\pL\pM'’._-]*$)"_s);
    constexpr qsizetype minLength = 6;
    const QString word = text.trimmed();
    if (word.size() >= minLength && isPossible(word) && !word.contains(ordinary))
        passwords().emplace(word);
}

QList<DetectedSecret> CopiedPasswords::in(const QString& text)
{
    QList<DetectedSecret> found;
    std::set<qsizetype> lengths;
    for (const Password& password : passwords())
        lengths.insert(password.length);
    for (qsizetype start = 0; !lengths.empty() && start < text.size(); ++start) {
        if (!isBoundary(text, start))
            continue;
        for (const qsizetype length : lengths) {
            if (start + length <= text.size() && isBoundary(text, start + length) &&
                passwords().contains(Password(QStringView(text).sliced(start, length))))
                found << DetectedSecret::of(PasswordPatterns::type, text.sliced(start, length));
        }
    }
    return found;
}
