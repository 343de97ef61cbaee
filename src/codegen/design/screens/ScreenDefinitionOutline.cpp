/*
 * Reads the outline of screens from a model's reply, line by line, and merges it with the earlier
 * screens. `outlineIn` strips Markdown, looks ahead for a "Purpose:" line and hands each line to
 * `OutlineReader`, which remembers the current screen and the open list. If that finds no screens,
 * `parseFromDesign` reads the reply again with a heading in front. It then merges, repairs the
 * links, and drops screens whose purpose is a mere placeholder.
 */
#include "base/Log.h"
#include "codegen/design/screens/ScreenDefinition.h"
#include "codegen/design/WithEarlier.h"
#include "codegen/names/Identifier.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption;

/// The elements of a list, written as "[A, B]" or "A, B".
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

// Drops words for "nothing", so "None" gives an empty list and not a screen or entity called None.
QStringList namesIn(const QString& value)
{
    static const QRegularExpression nothing(u"^(none|n/?a|null|empty|-)$"_s, anyCase);
    QStringList names = listIn(value);
    names.removeIf([](const QString& name) { return name.contains(nothing); });
    return names;
}

/// The name of the screen that starts on this line. Empty if the line doesn't start a screen.
QString screenNamedBy(const QString& line)
{
    // Here the number marks the screen, so the name needs no "Screen" or "View" of its own:
    // "Screen 2: Book List" gives "BookList".
    static const QRegularExpression numbered(uR"(^[-\s]*Screen \d+\s*[:.–-]\s*([\p{Lu}\p{Lo}][\w\p{M} ]*))"_s,
                                             QRegularExpression::UseUnicodePropertiesOption);
    // Several words count only if "Screen", "View" or "Page" follows them and then a colon or the
    // end of the line: "Book List Screen:". A single word such as "BookListView" may have more
    // text after it.
    static const QRegularExpression header(
        uR"(^[-\d.)\s]*((?:(?:\p{Lu}[\p{Ll}\p{M}]+|[\p{Lo}\p{M}]+) ){1,3}(?:Screen|View|Page)(?=:|$))"
        uR"(|\p{Lu}[\p{L}\p{M}\d]*((Screen|View)[\p{L}\p{M}\d]*|Page\b))"
        uR"(|\p{Lo}[\p{L}\p{M}\d]*(Screen|View|Page)(?=\s*(?:[:(]|$))))"_s, // Japanese sentences have no spaces
        QRegularExpression::UseUnicodePropertiesOption);
    // Names of common widgets look like screens. The pattern covers the whole name, so "ListView"
    // is rejected, but "BookListView" isn't.
    static const QRegularExpression widget(u"^(list|grid|page|table|web|text|image|(custom|singlechild|nested)?scroll"
                                           u"|dismissible|expanded|flexible)view$"_s,
                                           anyCase);
    const QRegularExpressionMatch match = numbered.match(line);
    const QString name = (match.hasMatch() ? match : header.match(line)).captured(1).remove(u' ');
    return name.contains(widget) ? QString() : name;
}

/// The type name from a line that contains only a name, in any language: "2. Einstellungen:".
QString typeNameOn(const QString& line)
{
    // Allows up to four words, then a note in parentheses and a colon. A sentence of five words or
    // with a comma doesn't match.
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

// Keeps its state from line to line, so the lines must come in order. `m_hasScreen` is set only
// while the outline is open, and then `screens.last()` is the screen that the fields belong to.
// `m_list` points into `screens` or to `removed`, so once a reader has been copied or moved, it
// shouldn't read any further.
class OutlineReader
{
public:
    QList<ScreenDefinition> screens;
    QStringList removed; ///< names of earlier screens that should go

    // Keeps only a reference, so `earlier` has to outlive the reader.
    explicit OutlineReader(const QList<ScreenDefinition>& earlier) : m_earlier(earlier) {}

    /// `hasPurpose` means that a "Purpose:" line follows, perhaps with a sentence in between.
    void read(const QString& line, bool hasPurpose)
    {
        static const QRegularExpression start(uR"(^(=== SCREEN DESIGN|SCREENS(:|$| \()|.*\bscreens:$))"_s, anyCase);
        static const QRegularExpression end(u"^(NAVIGATION( FLOW| PATTERN)?:|=== END|STATE MANAGEMENT)"_s, anyCase);
        static const QRegularExpression removal(u"^(?:- *)?Removed(?: screens?)?:(.*)"_s, anyCase);
        static const QRegularExpression field(
            uR"(^-?\s*(Purpose|Title|Models?|Opened\s*With|Navigates?\s*To|UI\s*Elements?|Description|Features?|State|Actions?):(.*))"_s,
            anyCase);
        // Removals count outside the outline, too. In an open list, however, "- Removed: ..." is
        // an element like any other.
        if (const auto gone = removal.match(line); gone.hasMatch() && !(m_list && line.startsWith(u'-'))) {
            const QString names = gone.captured(1).trimmed();
            removed << namesIn(names);
            m_hasScreen = false;
            // After a bare "Removed:", the names follow on lines of their own, one per dash.
            m_list = names.isEmpty() ? &removed : nullptr;
        } else if (line.contains(start)) {
            m_isOpen = true;
        } else if (line.contains(end)) {
            m_isOpen = m_hasScreen = false;
            m_list = nullptr;
        } else if (const QRegularExpressionMatch match = field.match(line); match.hasMatch()) {
            // Before the first screen or after a removal, a field has no screen to go to and is
            // ignored.
            if (m_hasScreen)
                readField(match.captured(1).toLower(), match.captured(2).trimmed(), line);
        } else if (m_isOpen) {
            readOther(line, hasPurpose);
        } else {
            // Outside the outline, the only list that can be open is `removed`.
            addElement(line);
        }
    }

private:
    // Changes the last screen, so there must be one. Models are added to those the screen already
    // has, while links and elements replace the old ones. For "OpenedWith: Book (optional)", the
    // note is cut off and "Book" remains. "OpenedWith: none" gives an empty string, which differs
    // from having no such line.
    void readField(const QString& key, const QString& value, const QString& line)
    {
        ScreenDefinition& screen = screens.last();
        // In an open list, "- Title: large" describes an element of the screen, not the screen's
        // own title.
        if (key == u"title" && m_list)
            return addElement(line);
        if (key == u"purpose") {
            if (screen.purpose.isEmpty() || !isPlaceholder(value)) // otherwise, the earlier purpose stays
                screen.purpose = value;
            // Set even for a placeholder, so that `readOther` takes the next purpose for that of
            // another screen.
            m_hasPurpose = true;
        } else if (key == u"title")
            screen.title = namesIn(value).join(u", ").remove(u'"');
        else if (key.startsWith(u"model"))
            screen.modelsUsed << namesIn(value); // a changed screen still shows what it showed before
        else if (key.startsWith(u"opened"))
            screen.openedWith = namesIn(value.section(u" ("_s, 0, 0)).value(0, u""_s);
        else if (key.startsWith(u"navigate"))
            screen.navigatesTo = namesIn(value);
        else if (key.startsWith(u"ui"))
            screen.uiElements = listIn(value);
        else
            addElement(line);
        // Only a bare "UI Elements:" opens a list for the lines below. If the elements stand on
        // the same line, the list is complete, and any other key read here closes it.
        m_list = key.startsWith(u"ui") && screen.uiElements.isEmpty() ? &screen.uiElements : nullptr;
    }

    void readOther(const QString& line, bool hasPurpose)
    {
        // In a list, "- DetailView" is an element, but "- DetailView:" starts the next screen.
        const bool mayBeHeader = !m_list || !line.startsWith(u'-') || line.endsWith(u':');
        QString name = mayBeHeader ? screenNamedBy(line) : QString();
        // A screen has only one purpose, so a second one belongs to the next screen.
        if (name.isEmpty() && hasPurpose && (!m_hasScreen || m_hasPurpose))
            name = typeNameOn(line);
        if (name.isEmpty())
            return addElement(line);
        // A known screen starts as a copy of its earlier version, under its earlier name, so
        // whatever the reply leaves out stays as it was.
        const ScreenDefinition* before = ScreenDefinition::screenNamed(name, m_earlier);
        screens << (before ? *before : ScreenDefinition{.name = name});
        m_hasScreen = true;
        m_hasPurpose = false;
        // The append above may have moved the screens in memory, so an old pointer to the elements
        // of one is no longer valid.
        m_list = nullptr;
    }

    void addElement(const QString& line)
    {
        // A line without a dash, or with nothing after it, ends the list of removed screens. A UI
        // list stays open, so elements that follow a sentence in between still belong to it.
        if (m_list && line.startsWith(u'-') && line.size() > 1)
            *m_list << line.sliced(1).trimmed();
        else if (m_list == &removed)
            m_list = nullptr;
    }

    const QList<ScreenDefinition>& m_earlier;
    bool m_isOpen = false;
    bool m_hasScreen = false;
    bool m_hasPurpose = false;     ///< whether this outline has a purpose for the screen
    QStringList* m_list = nullptr; ///< the list that the next lines belong to, one element per dash
};

OutlineReader outlineIn(const QString& text, const QList<ScreenDefinition>& earlier)
{
    static const QRegularExpression lineBreak(uR"(\R)"_s);
    static const QRegularExpression markdown(uR"(\*\*|###?|`)"_s);
    static const QRegularExpression bullet(uR"(^[*+•]\s+)"_s);
    static const QRegularExpression purpose(uR"(^-?\s*Purpose:)"_s, anyCase);
    QStringList lines = text.split(lineBreak);
    // Trimming has to come before the bullet pattern, which looks only at the start of the line.
    // An indented "* **Home**" becomes "* Home" and then "- Home". The reader knows no bullet but
    // the dash.
    for (QString& line : lines)
        line = line.remove(markdown).trimmed().replace(bullet, u"- "_s);
    lines.removeAll(QString());
    OutlineReader reader(earlier);
    for (auto line = lines.cbegin(); line != lines.cend(); ++line) {
        // Stops at the next purpose or the next line that looks like a name, and skips sentences
        // in between. If a name comes first, a purpose below it belongs to that name and not to
        // the current line.
        const auto next = std::find_if(line + 1, lines.cend(), [](const QString& below) {
            return below.contains(purpose) || !screenNamedBy(below).isEmpty() || !typeNameOn(below).isEmpty();
        });
        reader.read(*line, next != lines.cend() && next->contains(purpose));
    }
    return reader;
}
} // namespace

QList<ScreenDefinition> ScreenDefinition::parseFromDesign(const QString& reply, const QList<ScreenDefinition>& earlier)
{
    OutlineReader outline = outlineIn(reply, earlier);
    // The second reading replaces only `screens`. The removals from the first one stay, since they
    // are found without a heading.
    if (outline.screens.isEmpty()) {
        // When asked only for screens, the model may leave out the heading. Without a heading, ordinary sentences can
        // look like screens, but they have no purpose.
        outline.screens = outlineIn(u"SCREENS:\n"_s + reply, earlier).screens;
        outline.screens.removeIf([](const ScreenDefinition& screen) { return screen.purpose.isEmpty(); });
    }

    const auto isRemoved = [&](const ScreenDefinition& screen) {
        return std::ranges::any_of(outline.removed, [&](const QString& name) {
            // "OldScreen (no longer needed)" loses its note before the lookup.
            const QString type = Identifier::typeFrom(name.section(u" ("_s, 0, 0));
            // The result is compared by address, so the check works only for screens that are
            // elements of `earlier` itself, not for copies. If no earlier screen has this name, it
            // may still be the title of one.
            const ScreenDefinition* meant = screenNamed(type, earlier);
            return meant ? meant == &screen : !screen.title.isEmpty() && Identifier::typeFrom(screen.title) == type;
        });
    };
    QList<ScreenDefinition> screens;
    // Links are repaired after the merge, because a new screen may lead to an earlier one that the
    // reply doesn't mention.
    for (ScreenDefinition& screen : cleanInvalidNavigation(withEarlier(earlier, outline.screens, isRemoved))) {
        // A screen with no purpose at all is kept with a general one, whereas "N/A" as its purpose
        // drops it below. Of several screens with the same name, the first stays.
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
