#include "codegen/design/entities/EntityDefinition.h"

#include "codegen/design/entities/EntityDraft.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto unicode = QRegularExpression::UseUnicodePropertiesOption;
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption;

/// A line without the Markdown for lists, headings, tables, and emphasis.
struct Line
{
    QString text;
    qsizetype indentation = 0;
    int heading = 0; ///< the heading's level, or 0 for other lines
    bool isItem = false;
    QString pluralName; ///< from "Ausgabe [pluralName: Ausgaben]:"

    explicit Line(QString line)
    {
        static const QRegularExpression mark(uR"(^(#+|[-*+•]|\d+[.)])\s+)"_s);
        // "export interface Plant {" is the heading of its fields.
        static const QRegularExpression declaration(
            uR"(^(?:export |public |final |data )*(?:class|struct|interface|type) (?=\p{Lu}))"_s, unicode);
        static const QRegularExpression strong(u"\\*\\*|__|`"_s);
        static const QRegularExpression emphasis(uR"(^\*|\*(?=:?$))"_s);
        // "price: { type: Number, required: true }"
        static const QRegularExpression options(uR"(\s*:\s*\{\s*type: *([^{}]+)\})"_s);
        static const QRegularExpression tableHead(uR"(^\|[^|]+\|\s*(data )?type\s*\|.*)"_s, anyCase);
        static const QRegularExpression row(uR"(^\|\s*([^|]+?)\s*\|\s*([^|]+?)\s*\|(?:\s*([^|]*?)\s*\|)?.*)"_s);
        line.replace(u'\t', u"    "_s);
        text = line.trimmed();
        indentation = line.indexOf(text);
        static const QRegularExpression plural(uR"(\s*[\[(]\s*pluralName\s*:([^\]),]+)[\])])"_s, anyCase);
        text.remove(strong).replace(options, u" (\\1)"_s);
        pluralName = plural.match(text).captured(1).remove(u'"');
        text.remove(plural);
        for (auto match = mark.match(text); match.hasMatch(); match = mark.match(text)) {
            heading += int(text.startsWith(u'#') ? match.capturedLength(1) : 0);
            isItem = isItem || match.capturedLength(1) == 1;
            text.remove(0, match.capturedEnd());
        }
        if (const auto match = declaration.match(text); match.hasMatch()) {
            heading = 9;
            text.remove(0, match.capturedEnd());
        }
        text = text.remove(emphasis).remove(tableHead).replace(row, u"\\1 (\\2, \\3)"_s).trimmed();
    }
};

/// Models copy the brackets from an example, as in "[title] ([string])". Only brackets around an entity mean a list.
QString withoutRedundantBrackets(QString text)
{
    static const QRegularExpression idle(
        uR"(^\[([^\]]+)\](?=\s*\()|\[((?i:string|text|number|integer|boolean|date)\b[^\]]*)\])"_s);
    return text.replace(idle, u"\\1\\2"_s);
}

/// Not `isUpper`, because many writing systems have no capital letters.
bool mayStartType(QChar letter)
{
    return letter.isLetter() && !letter.isLower();
}

bool isBasicType(const QString& text)
{
    return FieldType::parse(text, {}).has_value();
}

bool isEntityName(const QString& text)
{
    static const QRegularExpression type(
        uR"(^(\[?\p{Lu}[\w\p{M}$]*( \p{Lu}[\w\p{M}$]*)*(\[\]|\])?\s*($|[,;(-])|(?i:references?|ref|foreign key)\b))"_s,
        unicode);
    return text.contains(type);
}

/// The type of a field whose description only hints at it: "yes/no", "1-5", "km", "low | high", "ISO date".
QString typeFromDescription(const QString& description)
{
    static const std::pair<QString, QRegularExpression> rows[] = {
        {u"boolean"_s, QRegularExpression(uR"(^(true|yes) ?[/|] ?(false|no)\b|^default\W+(true|false)\b)"_s, anyCase)},
        {u"date"_s, QRegularExpression(uR"(\b(date|day|timestamp)\b)"_s, anyCase)},
        {u"number"_s,
         QRegularExpression(
             uR"(^(default\W+|from )?\d|^[$€£%]|^(in )?(euros?|dollars?|percent|(kilo)?met(er|re)s?|lit(er|re)s?)"
             uR"(|(kilo)?grams?|seconds?|minutes?|hours?|days|weeks|months|years|[ckm]?m|k?g|ml|l|kcal)$)"_s,
             anyCase)}};
    for (const auto& [type, words] : rows) {
        if (description.contains(words))
            return type;
    }
    return description;
}

/// The type in a field's description, along with any notes. Empty for words such as "optional", which still describe a
/// field. Returns nothing if the text is about something else.
std::optional<QString> typeIn(const QString& description, bool mayBeUnknown, bool isField)
{
    static const QRegularExpression qualifiers(
        uR"(^((optional|required|unique|nullable|auto-?generated|not null|primary key)\b[\s,;]*)+)"_s, anyCase);
    static const QRegularExpression choices(uR"(^(["']).+\1)"_s);
    static const QRegularExpression unknown(uR"(^[\w\p{M}]+($|,))"_s, unicode);
    const QString type = QString(description).remove(qualifiers).trimmed();
    if (type.contains(choices))
        return u"string"_s;
    for (const QString& note : {type, type.section(u',', 1).trimmed()}) { // "in euros, number"
        if (isBasicType(note) || isEntityName(note))
            return note;
    }
    if (isField)
        return typeFromDescription(type);
    const bool isUnknown = mayBeUnknown && !description.isEmpty() && (type.isEmpty() || type.contains(unknown));
    return isUnknown ? std::optional(type) : std::nullopt;
}

/// "notes (text, optional)", "notes: text", "notes - text"
std::optional<EntityDraft::Field> fieldIn(const QString& untrimmed)
{
    static const QRegularExpression form(
        uR"(^([\w\p{M}$]+(?: [\w\p{M}$]+){0,3})\??\s*(?:\((.*)\).*|(?:[:–—]|\s-)\s*(.+))$)"_s, unicode);
    static const QRegularExpression optional(uR"(\b(optional|nullable|(?<!not )null)\b|^\w+\?|[:(] ?\w+\?)"_s, anyCase);
    static const QRegularExpression required(u"\\b(required|mandatory|not null)\\b"_s, anyCase);
    static const QRegularExpression modifiers(uR"(^((let|var|val|readonly|public|private|final) )+)"_s);
    static const QRegularExpression optionalType(uR"(^Optional\[(.*)\])"_s);
    const QString text = withoutRedundantBrackets(untrimmed.trimmed().remove(modifiers));
    const QRegularExpressionMatch match = form.match(text);
    if (!match.hasMatch())
        return {};
    const QString name = match.captured(1);
    const std::optional<QString> type =
        typeIn(match.captured(match.lastCapturedIndex()).trimmed().replace(optionalType, u"\\1"_s),
               !name.contains(u' '), !match.captured(2).isEmpty() && !name.front().isUpper() && !name.contains(u' '));
    if (!type)
        return {};
    EntityDraft::Field field{name, *type};
    if (const bool isOptional = text.contains(optional); isOptional || text.contains(required))
        field.isRequired = !isOptional;
    return field;
}

/// The fields on the same line as their entity.
QList<EntityDraft::Field> fieldsIn(const QString& text)
{
    static const QRegularExpression comma(uR"([,;](?![^()]*\)|[^\[\]]*\]))"_s);
    QList<EntityDraft::Field> fields;
    for (const QString& piece : text.split(comma)) {
        if (const auto field = fieldIn(piece))
            fields << *field;
        else if (!fields.isEmpty() && piece.trimmed() == u"optional")
            fields.last().isRequired = false;
    }
    return fields;
}

class OutlineReader
{
public:
    QList<EntityDraft> drafts = QList<EntityDraft>(1); ///< the first is nameless, for fields without an entity

    /// `next` is the next line that isn't blank.
    void read(const Line& line, const Line& next)
    {
        static const QRegularExpression section(
            uR"(data model|^(the |core |main )?(entities|models|data structures)( and .*)?:?$|\bentities:$)"_s,
            anyCase);
        if (line.text.contains(section) && !(m_isOpen && line.indentation > 0)) {
            m_isOpen = true;
            m_heading = line.heading;
            m_entityHeading = next.heading;
        } else if (m_isOpen && endsSection(line)) {
            m_isOpen = false;
            drafts << EntityDraft();
        } else if (m_isOpen && !line.text.isEmpty()) {
            readLine(line, next.indentation > line.indentation);
        }
    }

private:
    bool endsSection(const Line& line) const
    {
        static const QRegularExpression next(
            uR"(^(?i:API|ENDPOINT|ROUTES|AUTHENTICATION|DATABASE|FILES|FILE STRUCTURE|VALID|ALGORITHM)"
            uR"(|BUSINESS|SCREENS|NAVIGATION|STATE MANAGEMENT|USER (FLOW|INTERACTION)|EDGE CASE|===)|^[A-Z ]+:$)"_s);
        // Entities may have headings of the same level as the section itself.
        if (line.heading > 0 && m_heading > 0 && (line.heading != m_entityHeading || line.text.contains(next)))
            return line.heading <= m_heading;
        return !line.isItem && line.text.contains(next);
    }

    void readLine(const Line& line, bool hasNestedLines)
    {
        // "Fields:" may come between an entity and its fields, or before fields on the same line.
        static const QRegularExpression group(uR"(^(?:fields|attributes|properties|columns)\s*(?::|$))"_s, anyCase);
        static const QRegularExpression header(
            uR"(^(?:(?:Entity|Model|Table)(?: \d+)?\s*[:.-]?\s+)?([\w\p{M}$]+(?: \p{Lu}[\w\p{M}$]*)*)\s*(?:\((.*)\)|\{(.*)\}?)?\s*(?:$|[:–—-](?:\s+(.*))?$))"_s,
            unicode);
        static const QRegularExpression named(uR"(^(Entity|Model|Table)( \d+)?\s*: \p{Lu}[\w\p{M}$]*$)"_s, unicode);
        static const QRegularExpression relations(uR"(^(entity )?relation(ship)?s?\s*(:|$))"_s, anyCase);
        if (const auto match = group.match(line.text); match.hasMatch()) {
            drafts.last().fields << fieldsIn(line.text.sliced(match.capturedEnd()));
            return;
        }
        if (line.text.contains(relations)) { // repeats what the types of the fields already say
            drafts << EntityDraft();
            return;
        }
        const bool isWithin = !drafts.last().name.isEmpty() && line.indentation > m_entityIndentation;
        const QRegularExpressionMatch match = header.match(line.text);
        const QList<EntityDraft::Field> fields = fieldsIn(match.captured(match.lastCapturedIndex()));
        const bool isName = line.heading > 0 || (!isWithin && line.text.contains(named));
        const std::optional<EntityDraft::Field> field = isName ? std::nullopt : fieldIn(line.text);
        const bool isHeader = match.hasMatch() && mayStartType(match.captured(1).front()) && !isWithin;
        // Below a heading, the items of a list are fields.
        const bool isAdjacent = isHeader && (drafts.last().name.isEmpty() || m_isEntityItem || !line.isItem);
        // "species: string (optional)" is a field, "Plant: species (string)" an entity.
        const bool listsFields = fields.size() > 1 || (fields.size() == 1 && isBasicType(fields.first().type) &&
                                                       (isAdjacent || !isBasicType(fields.first().name)));
        // "Photo: image of a plant" has its fields on the next lines.
        const bool isEntity = listsFields || (isAdjacent && hasNestedLines);
        if (field && (isWithin || !isEntity))
            drafts.last().fields << *field;
        else if (match.hasMatch() && (isHeader || (listsFields && !isWithin)))
            open({.name = match.captured(1), .pluralName = line.pluralName, .fields = fields}, line);
    }

    void open(const EntityDraft& draft, const Line& line)
    {
        drafts << draft;
        m_entityIndentation = line.indentation;
        m_isEntityItem = line.isItem;
    }

    bool m_isOpen = false;
    int m_heading = 0;       ///< level of the section's heading
    int m_entityHeading = 0; ///< level of the first entity's heading; 0 if the section doesn't begin with a heading
    qsizetype m_entityIndentation = 0;
    bool m_isEntityItem = false;
};
} // namespace

QList<EntityDefinition> EntityDefinition::parseFromText(const QString& reply, bool withLogins, const List& earlier)
{
    QList<Line> lines;
    for (const QString& line : reply.split(u'\n'))
        lines << Line(line);
    OutlineReader reader;
    for (auto line = lines.cbegin(); line != lines.cend(); ++line) {
        const auto next = std::find_if(line + 1, lines.cend(), [](const Line& other) { return !other.text.isEmpty(); });
        reader.read(*line, next == lines.cend() ? *line : *next);
    }
    return EntityDraft::finalize(reader.drafts, withLogins, earlier);
}
