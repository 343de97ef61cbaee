#include "base/Log.h"
#include "codegen/design/screens/ScreenDefinition.h"
#include "codegen/names/Identifier.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption;

/// "[A, B]" or "A, B".
QStringList listIn(QString value)
{
    if (value.startsWith(u'[') && value.endsWith(u']'))
        value = value.sliced(1).chopped(1);
    QStringList parts = value.split(u',');
    for (QString& part : parts)
        part = part.trimmed();
    parts.removeAll(QString());
    return parts;
}

QStringList namesIn(const QString& value)
{
    static const QRegularExpression nothing(u"^(none|n/?a|null|empty|-)$"_s, anyCase);
    QStringList names = listIn(value);
    names.removeIf([](const QString& name) { return name.contains(nothing); });
    return names;
}

/// Empty for a line that begins no screen.
QString screenNamedBy(const QString& line)
{
    static const QRegularExpression numbered(uR"(^[-\s]*Screen \d+\s*[:.–-]\s*([\p{Lu}\p{Lo}][\w\p{M} ]*))"_s,
                                             QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression header(
        uR"(^[-\d.)\s]*((?:(?:\p{Lu}[\p{Ll}\p{M}]+|[\p{Lo}\p{M}]+) ){1,3}(?:Screen|View|Page)(?=:|$))"
        uR"(|\p{Lu}[\p{L}\p{M}\d]*((Screen|View)[\p{L}\p{M}\d]*|Page\b))"
        uR"(|\p{Lo}[\p{L}\p{M}\d]*(Screen|View|Page)(?=\s*(?:[:(]|$))))"_s, // a sentence may have no blank there
        QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression widget(u"^(list|grid|page|table|web|text|image|(custom|singlechild|nested)?scroll"
                                           u"|dismissible|expanded|flexible)view$"_s,
                                           anyCase);
    const QRegularExpressionMatch match = numbered.match(line);
    const QString name = (match.hasMatch() ? match : header.match(line)).captured(1).remove(u' ');
    return name.contains(widget) ? QString() : name;
}

/// What a line is called when it can only be a name, in any language: "2. Einstellungen:".
QString onlyNameIn(const QString& line)
{
    static const QRegularExpression name(uR"(^[-\d.)\s]*(\p{L}[\w\p{M}]*(?: [\w\p{M}]+){0,3})\s*(?:\(.*\))?:?$)"_s,
                                         QRegularExpression::UseUnicodePropertiesOption);
    return Identifier::typeFrom(name.match(line).captured(1));
}

bool isPlaceholder(const QString& purpose)
{
    static const QRegularExpression nothingElse(
        uR"(^(\W*+(none|not applicable|n[/ ]?a|empty|placeholder|todo|tbd)\b)++\W*$)"_s,
        anyCase | QRegularExpression::UseUnicodePropertiesOption);
    return purpose.contains(nothingElse);
}

class OutlineReader
{
public:
    QList<ScreenDefinition> screens;

    /// With `hasPurpose` it stands above a purpose, and perhaps above a sentence before that.
    void read(const QString& line, bool hasPurpose)
    {
        static const QRegularExpression start(uR"(^(=== SCREEN DESIGN|SCREENS(:|$| \()|.*\bscreens:$))"_s, anyCase);
        static const QRegularExpression end(u"^(NAVIGATION( FLOW| PATTERN)?:|=== END|STATE MANAGEMENT)"_s, anyCase);
        static const QRegularExpression field(
            uR"(^-?\s*(Purpose|Title|Models?|Opened\s*With|Navigates?\s*To|UI\s*Elements?|Description|Features?|State|Actions?):(.*))"_s,
            anyCase);
        if (line.contains(start)) {
            m_isOpen = true;
        } else if (line.contains(end)) {
            m_isOpen = m_hasScreen = m_listsElements = false;
        } else if (const QRegularExpressionMatch match = field.match(line); match.hasMatch()) {
            if (m_hasScreen)
                readField(match.captured(1).toLower(), match.captured(2).trimmed(), line);
        } else if (m_isOpen) {
            readOther(line, hasPurpose);
        }
    }

private:
    void readField(const QString& key, const QString& value, const QString& line)
    {
        ScreenDefinition& screen = screens.last();
        if (key == u"title" && m_listsElements)
            return addElement(line);
        if (key == u"purpose")
            screen.purpose = value;
        else if (key == u"title")
            screen.title = namesIn(value).join(u", ").remove(u'"');
        else if (key.startsWith(u"model"))
            screen.modelsUsed = namesIn(value);
        else if (key.startsWith(u"opened"))
            screen.openedWith = namesIn(value.section(u" ("_s, 0, 0)).value(0, u""_s);
        else if (key.startsWith(u"navigate"))
            screen.navigatesTo = namesIn(value);
        else if (!key.startsWith(u"ui"))
            addElement(line);
        else if (!listIn(value).isEmpty())
            screen.uiElements = listIn(value);
        m_listsElements = key.startsWith(u"ui") && listIn(value).isEmpty();
    }

    void readOther(const QString& line, bool hasPurpose)
    {
        // In a list, "- DetailView" is an element and "- DetailView:" the next screen.
        const bool mayBeHeader = !m_listsElements || !line.startsWith(u'-') || line.endsWith(u':');
        QString name = mayBeHeader ? screenNamedBy(line) : QString();
        // No screen has two purposes.
        if (name.isEmpty() && hasPurpose && (!m_hasScreen || !screens.last().purpose.isEmpty()))
            name = onlyNameIn(line);
        if (name.isEmpty())
            return addElement(line);
        screens << ScreenDefinition{.name = name};
        m_hasScreen = true;
        m_listsElements = false;
    }

    void addElement(const QString& line)
    {
        if (m_listsElements && line.startsWith(u'-') && line.size() > 1)
            screens.last().uiElements << line.sliced(1).trimmed();
    }

    bool m_isOpen = false;
    bool m_hasScreen = false;
    bool m_listsElements = false; ///< one a line, behind a dash
};

QList<ScreenDefinition> screensIn(const QString& outline)
{
    static const QRegularExpression lineBreak(uR"(\R)"_s);
    static const QRegularExpression markdown(uR"(\*\*|###?|`)"_s);
    static const QRegularExpression bullet(uR"(^[*+•]\s+)"_s);
    static const QRegularExpression purpose(uR"(^-?\s*Purpose:)"_s, anyCase);
    QStringList lines = outline.split(lineBreak);
    for (QString& line : lines)
        line = line.remove(markdown).trimmed().replace(bullet, u"- "_s);
    lines.removeAll(QString());
    OutlineReader reader;
    for (auto line = lines.cbegin(); line != lines.cend(); ++line) {
        const auto next = std::find_if(line + 1, lines.cend(), [](const QString& below) {
            return below.contains(purpose) || !screenNamedBy(below).isEmpty() || !onlyNameIn(below).isEmpty();
        });
        reader.read(*line, next != lines.cend() && next->contains(purpose));
    }
    return reader.screens;
}
} // namespace

QList<ScreenDefinition> ScreenDefinition::parseFromDesign(const QString& reply)
{
    QList<ScreenDefinition> named = screensIn(reply);
    if (named.isEmpty()) {
        // Asked for nothing else, the model may leave out the heading. Then a sentence may begin like a screen, too.
        named = screensIn(u"SCREENS:\n"_s + reply);
        named.removeIf([](const ScreenDefinition& screen) { return screen.purpose.isEmpty(); });
    }

    QList<ScreenDefinition> screens;
    for (ScreenDefinition& screen : cleanInvalidNavigation(named)) {
        if (screen.purpose.isEmpty())
            screen.purpose = u"Screen functionality"_s;
        if (isPlaceholder(screen.purpose))
            logLine(u"📱 [ScreenDefinition] Filtered out screen '%1' with invalid purpose: %2"_s.arg(screen.name,
                                                                                                     screen.purpose));
        else if (std::ranges::find(screens, screen.name, &ScreenDefinition::name) == screens.end())
            screens << screen;
    }
    logLine(u"📱 [ScreenDefinition] Parsed %1 screens from design"_s.arg(screens.size()));
    return screens;
}
