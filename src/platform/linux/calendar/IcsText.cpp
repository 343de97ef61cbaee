/*
 * Holds a calendar file as a tree of its original lines, so that an edit touches only the lines it
 * concerns and the rest is written back byte for byte. Parsing keeps a stack of open components
 * and moves each into its parent at its END; writing joins the lines in tree order. A part with
 * empty lines counts as a component. A named component keeps BEGIN first and END last, and the
 * methods that insert parts rely on that.
 */
#include "platform/linux/calendar/IcsText.h"

#include <algorithm>

namespace {
/// The end of the property that starts here. It continues on lines that start with a space or a tab.
qsizetype endOfLine(const QByteArray& text, qsizetype position)
{
    do
        position = text.indexOf('\n', position) + 1;
    while (position > 0 && position < text.size() && (text[position] == ' ' || text[position] == '\t'));
    // The position is 0 if there was no further line break, since indexOf() returns -1; the
    // property then runs to the end of the text.
    return position > 0 ? position : text.size();
}

QByteArray nameOf(const QByteArray& line)
{
    const auto end = std::ranges::find_if(line, [](char character) { return character == ':' || character == ';'; });
    QByteArray name = line.first(end - line.begin()).toUpper();
    return name.replace("\xEF\xBB\xBF", ""); // removes a byte order mark before the first line
}

QByteArray valueOf(const QByteArray& line)
{
    return line.sliced(line.indexOf(':') + 1).trimmed();
}

/// Splits a line so that no part is longer than 75 bytes. Never splits a character.
QByteArray folded(QByteArrayView line)
{
    QByteArray lines;
    while (line.size() > 74) {
        // The space before a continuation counts too: 1 + 74 = 75 bytes. A 200-byte ASCII line is
        // cut into 74, 74 and 52 bytes. If the byte at the cut is inside a UTF-8 character, the
        // cut moves back to where that character starts.
        qsizetype cut = 74;
        while (cut > 70 && (line[cut] & 0xC0) == 0x80)
            --cut;
        lines.append(line.first(cut)).append("\r\n ");
        line = line.sliced(cut);
    }
    return lines.append(line).append("\r\n");
}
} // namespace

IcsText::IcsText(const QByteArray& name)
{
    m_name = name;
    // The prototype is needed because the default constructor is private, so std::vector can't
    // call it.
    m_parts.resize(2, IcsText());
    m_parts.front().m_lines = "BEGIN:" + name + "\r\n";
    m_parts.back().m_lines = "END:" + name + "\r\n";
}

std::optional<IcsText> IcsText::parse(const QByteArray& text)
{
    constexpr size_t maxDepth = 16;
    std::vector<IcsText> openComponents(1, IcsText());
    for (qsizetype start = 0, end = 0; start < text.size(); start = end) {
        end = endOfLine(text, start);
        IcsText property;
        property.m_lines = text.sliced(start, end - start);
        property.m_name = nameOf(property.m_lines);
        if (property.m_name == "BEGIN") {
            openComponents.push_back(IcsText());
            openComponents.back().m_name = valueOf(property.m_lines).toUpper();
        }
        openComponents.back().m_parts.push_back(property);
        if (property.m_name == "END") {
            if (openComponents.size() < 2 || openComponents.back().m_name != valueOf(property.m_lines).toUpper())
                return {};
            openComponents[openComponents.size() - 2].m_parts.push_back(std::move(openComponents.back()));
            openComponents.pop_back();
        }
        // This bounds the recursion in methods such as toBytes() and components(). The file itself
        // takes one entry, so 15 nested levels pass and a 16th is refused.
        if (openComponents.size() > maxDepth)
            return {};
    }
    return openComponents.size() == 1 ? std::optional(openComponents.front()) : std::nullopt;
}

QByteArray IcsText::toBytes() const
{
    QByteArray bytes = m_lines;
    for (const IcsText& part : m_parts)
        bytes += part.toBytes();
    return bytes;
}

QList<IcsText*> IcsText::components(const QByteArray& name)
{
    QList<IcsText*> components;
    for (IcsText& part : m_parts) {
        if (part.m_lines.isEmpty())
            components.append(part.m_name == name ? QList{&part} : part.components(name));
    }
    return components;
}

void IcsText::add(const IcsText& component)
{
    m_parts.insert(m_parts.end() - 1, component);
}

void IcsText::remove(const IcsText* component)
{
    // Compares addresses, not contents, so passing a copy of a component removes nothing.
    const auto found = std::ranges::find(m_parts, component, [](const IcsText& part) { return &part; });
    if (found != m_parts.end()) {
        m_parts.erase(found);
        return;
    }
    for (IcsText& part : m_parts)
        part.remove(component);
}

bool IcsText::hasContent() const
{
    return std::ranges::any_of(m_parts, [](const IcsText& part) {
        return part.m_lines.isEmpty() && (part.m_name == "VCALENDAR" ? part.hasContent() : part.m_name != "VTIMEZONE");
    });
}

QByteArray IcsText::value(const QByteArray& name) const
{
    // Only direct parts are searched, so the description of an alarm isn't taken for that of its
    // event. The name must be in uppercase, and the value is returned still escaped.
    const auto found = std::ranges::find(m_parts, name, &IcsText::m_name);
    return found == m_parts.end() ? QByteArray() : valueOf(found->m_lines);
}

void IcsText::addProperty(const QByteArray& name, const QByteArray& rest)
{
    IcsText property;
    property.m_name = name;
    property.m_lines = folded(QByteArray(name + rest));
    // Properties have to come before nested components, such as alarms.
    const auto isComponent = [](const IcsText& part) { return part.m_lines.isEmpty(); };
    m_parts.insert(std::find_if(m_parts.begin(), m_parts.end() - 1, isComponent), property);
}

void IcsText::removeProperty(const QByteArray& name)
{
    std::erase_if(m_parts, [&](const IcsText& part) { return part.m_name == name; });
}

void IcsText::setProperty(const QByteArray& name, const QByteArray& rest)
{
    removeProperty(name);
    addProperty(name, rest);
}

void IcsText::setText(const QByteArray& name, const QString& text)
{
    QByteArray escaped = text.toUtf8();
    // Backslashes come first, or the ones added for the other characters would be doubled. Control
    // characters are removed only after line breaks have become \n, so a Windows line break ends
    // up as a single \n.
    escaped.replace('\\', "\\\\").replace(';', "\\;").replace(',', "\\,").replace('\n', "\\n");
    escaped.removeIf([](char character) { return character != '\t' && uchar(character) < ' '; });
    removeProperty(name);
    if (!escaped.isEmpty())
        addProperty(name, ':' + escaped);
}
