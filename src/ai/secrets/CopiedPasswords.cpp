#include "ai/secrets/CopiedPasswords.h"

#include "ai/secrets/PasswordPatterns.h"

#include <QHash>
#include <QRegularExpression>
#include <QSet>
#include <set>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype minLength = 6;
constexpr qsizetype maxLength = 256;

size_t hashOf(QStringView text)
{
    return qHash(text, QHashSeed::globalSeed());
}

/// Makes the search quick: nearly no other text begins like a password. With so few bits, nobody can tell how that was.
quint16 beginningOf(QStringView text)
{
    return quint16(hashOf(text.first(minLength)));
}

struct Password
{
    qsizetype length;
    size_t hash;

    explicit Password(QStringView text) : length(text.size()), hash(hashOf(text)) {}
    auto operator<=>(const Password&) const = default;
};

struct Passwords
{
    std::set<Password> all;
    std::set<qsizetype> lengths;
    QSet<quint16> beginnings;
};

Passwords& passwords()
{
    static auto* const passwords = new Passwords;
    return *passwords;
}

/// Whether a word can begin or end here.
bool isBoundary(const QString& text, qsizetype position)
{
    // Chinese and Japanese text continues right after a password, without a space.
    const auto isInWord = [](QChar character) { return character.isLetterOrNumber() && character < QChar(0x2E80); };
    return position == 0 || position == text.size() || !isInWord(text[position - 1]) || !isInWord(text[position]) ||
           (position > 1 && text[position - 2] == u'\\'); // in JSON, the "n" of a line break
}

/// Whether this is the first part of an email address, which is often the user's name for an account, too. That's
/// copied from a password manager like the password. In "anna:…@host", there's a password.
bool isInAddress(const QString& text, qsizetype start, qsizetype end)
{
    return end < text.size() && text[end] == u'@' && (start == 0 || text[start - 1] != u':');
}

/// Whether other text may well contain the same, because it's a name, a date, or an address.
bool isOrdinary(const QString& line)
{
    static const QString upToThreeWords = uR"(\S+(?: \S+){1,2})"_s;
    static const QString nameOfPerson = uR"([\pL\pM'’]++(?:-[\pL\pM'’]++)?)"_s; // unlike "correct-horse-battery"
    static const QString nameOfAccount = uR"((?!(?:.*\p{Ll}\p{Lu}){3})%1(?:[._]%1){0,2})"_s.arg(nameOfPerson);
    static const QString dateOrVersion = uR"((?!\d+$)[\d./:-]+)"_s;
    static const QString address = uR"(\S+@[\w.-]+\.\pL{2,}|\w+://\S+)"_s;
    static const QRegularExpression ordinary(QRegularExpression::anchoredPattern(
        QStringList{upToThreeWords, nameOfAccount, dateOrVersion, address}.join(u'|')));
    return line.contains(ordinary);
}
} // namespace

bool CopiedPasswords::isPossible(const QString& text)
{
    static const QRegularExpression word(uR"(^\s*(?!\S+@[\w.-]+\.\pL{2,}\s*$|\w+://)(?=\S*\pL)\S+\s*$)"_s);
    return text.contains(word);
}

void CopiedPasswords::add(const QString& text)
{
    for (const QString& line : text.split(u'\n')) { // a list of codes for an account
        const QString password = line.trimmed();
        if (password.size() < minLength || password.size() > maxLength || isOrdinary(password))
            continue;
        passwords().all.emplace(password);
        passwords().lengths.insert(password.size());
        passwords().beginnings.insert(beginningOf(password));
    }
}

QList<DetectedSecret> CopiedPasswords::in(const QString& text)
{
    const auto& [all, lengths, beginnings] = passwords();
    QList<DetectedSecret> found;
    for (qsizetype start = 0; !all.empty() && start + minLength <= text.size(); ++start) {
        if (!isBoundary(text, start) || !beginnings.contains(beginningOf(QStringView(text).sliced(start))))
            continue;
        for (const qsizetype length : lengths) {
            if (start + length <= text.size() && isBoundary(text, start + length) &&
                !isInAddress(text, start, start + length) &&
                all.contains(Password(QStringView(text).sliced(start, length))))
                found << DetectedSecret::of(PasswordPatterns::type, text.sliced(start, length));
        }
    }
    return found;
}
