#include "memory/extractors/LetterHabits.h"

#include "memory/UserMemoryMaintenance.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// The words alone, in lower case, between blanks.
QString wordsOf(const QString& text)
{
    static const QRegularExpression gaps(uR"([^\p{L}\p{N}]+)"_s, QRegularExpression::UseUnicodePropertiesOption);
    return u' ' + text.toLower().replace(gaps, u" "_s).trimmed() + u' ';
}

bool isTheUsers(const QString& phrase, const LetterHabits::Letter& letter)
{
    return !letter.dictated || wordsOf(*letter.dictated).contains(wordsOf(phrase));
}

bool isSignOff(const QString& line, bool isCopied)
{
    static const QRegularExpression signOff(
        u"^(Best|Thanks|Thank you|Regards|Best regards|Kind regards|Cheers|Sincerely|Warm regards),?$"_s, anyCase);
    return line.contains(signOff) && (isCopied || line.mid(1).isLower());
}
} // namespace

void LetterHabits::extractEmailSignature(const Letter& letter)
{
    QStringList lines = letter.text.section(u'\n', -5).split(u'\n');
    for (QString& line : lines)
        line = line.trimmed();
    lines.removeAll(QString());
    const auto signOff =
        std::ranges::find_if(lines, [&](const QString& line) { return isSignOff(line, !letter.dictated); });
    const QString name = lines.value(signOff - lines.begin() + 1);
    const bool isPlaceholder = name.startsWith(u'[') && name.contains(u']');
    if (!name.isEmpty() && !isPlaceholder && isTheUsers(*signOff + u' ' + name, letter))
        UserMemoryMaintenance::saveWithDedup(u"Email signature: %1\n%2"_s.arg(*signOff, name),
                                             MemoryCategory::emailSignature, letter.appContext);
}

bool LetterHabits::isGreeting(const QString& line)
{
    // Names, with the small words that stand among them.
    static const QRegularExpression greeting(
        uR"(^(?i:Hi|Hello|Hey|Dear|Good morning|Good afternoon|Good evening))"
        uR"((?:\s+(?:\p{Lu}[\p{L}.'’-]*|all|and|both|colleagues|de|der|everybody|everyone|la|or|team|the|there|van|von)){1,5}\s*[,!.:]?$)"_s,
        QRegularExpression::UseUnicodePropertiesOption);
    return line.contains(greeting);
}

void LetterHabits::extractGreeting(const Letter& letter)
{
    static const QRegularExpression bare(u"^(Hi|Hello|Hey),?$"_s, anyCase);
    const QString line = letter.text.left(letter.text.indexOf(u'\n')).trimmed();
    if ((isGreeting(line) || (letter.dictated && line.contains(bare))) && isTheUsers(line, letter))
        UserMemoryMaintenance::saveWithDedup(greetingPrefix.toString() + line, MemoryCategory::greeting,
                                             letter.appContext);
}
