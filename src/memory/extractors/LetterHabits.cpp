#include "memory/extractors/LetterHabits.h"

#include "memory/UserMemoryMaintenance.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

bool isSignOff(const QString& line, LetterHabits::Source source)
{
    static const QRegularExpression signOff(
        u"^(Best|Thanks|Thank you|Regards|Best regards|Kind regards|Cheers|Sincerely|Warm regards),?$"_s, anyCase);
    return line.contains(signOff) && (source == LetterHabits::Source::copied || line.mid(1).isLower());
}
} // namespace

void LetterHabits::extractEmailSignature(const QString& text, const std::optional<QString>& appContext, Source source)
{
    QStringList lines = text.section(u'\n', -5).split(u'\n');
    for (QString& line : lines)
        line = line.trimmed();
    lines.removeAll(QString());
    const auto signOff = std::ranges::find_if(lines, [source](const QString& line) { return isSignOff(line, source); });
    const QString name = lines.value(signOff - lines.begin() + 1);
    const bool isPlaceholder = name.startsWith(u'[') && name.contains(u']');
    if (!name.isEmpty() && !isPlaceholder)
        UserMemoryMaintenance::saveWithDedup(u"Email signature: %1\n%2"_s.arg(*signOff, name),
                                             MemoryCategory::emailSignature, appContext);
}

void LetterHabits::extractGreeting(const QString& text, const std::optional<QString>& appContext, Source source)
{
    static const QRegularExpression withName(
        uR"(^(Hi|Hello|Hey|Dear|Good morning|Good afternoon|Good evening)\s+\w+)"_s, anyCase);
    static const QRegularExpression bare(u"^(Hi|Hello|Hey),?$"_s, anyCase);
    const QString line = text.left(text.indexOf(u'\n')).trimmed();
    if (line.contains(withName) || (source == Source::formatted && line.contains(bare)))
        UserMemoryMaintenance::saveWithDedup(u"Preferred greeting: "_s + line, MemoryCategory::greeting, appContext);
}
