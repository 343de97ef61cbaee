/*
 * Fills a template with values from a JSON object. The constructor reads the lines once, and each
 * call of `fill` goes through them with a new Filler, so nothing carries over between calls. The
 * Filler moves through the flat list by index: a loop or condition fills its body recursively, and
 * then returns the index after its `end`.
 */
#include "base/text/TextTemplate.h"

#include "base/text/TextTemplateFilter.h"
#include "base/text/TextTemplateLine.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
using Line = TextTemplateLine;
using Kind = Line::Kind;

class Filler
{
public:
    Filler(const std::vector<Line>& lines, const QJsonObject& values) : m_lines(lines), m_values(values) {}

    QString result;

    // Fills the lines from `line` up to, but not including, `end`. Blocks are skipped as a whole,
    // so this only meets text, loops, and the `if` of a condition.
    void fill(size_t line, size_t end)
    {
        while (line < end) {
            if (m_lines[line].kind == Kind::text)
                fillText(m_lines[line++]);
            else if (m_lines[line].kind == Kind::loop)
                line = fillLoop(line);
            else
                line = fillCondition(line);
        }
    }

private:
    size_t fillLoop(size_t start)
    {
        const Line& loop = m_lines[start];
        const QJsonValue list = find(loop, loop.name);
        if (!list.isArray())
            loop.fail(u"%1 isn't a list"_s.arg(loop.name));
        // Where the last repetition that added any text ended. The `join` text is only inserted
        // once another one follows, so empty repetitions don't leave a stray comma.
        qsizetype previousEnd = 0;
        for (const QJsonValue& element : list.toArray()) {
            m_loopVariables.emplace_back(loop.text, element);
            const qsizetype iterationStart = result.size();
            fill(start + 1, loop.bodyEnd);
            m_loopVariables.pop_back();
            if (result.size() == iterationStart)
                continue;
            // Every filled line ends with a line break, and the `join` text goes before it: "a\n"
            // ends at 2, so a comma inserted at 1 gives "a,\n".
            if (previousEnd > 0)
                result.insert(previousEnd - 1, loop.join);
            previousEnd = result.size();
        }
        return loop.bodyEnd + 1;
    }

    size_t fillCondition(size_t line)
    {
        // Goes from `if` through each `elif` and `else` to `end`, even after a branch was chosen,
        // because the caller continues after the `end`. Later conditions aren't evaluated then, so
        // an unknown name in them isn't an error.
        for (bool chosen = false; m_lines[line].kind != Kind::end; line = m_lines[line].bodyEnd) {
            if (chosen || (m_lines[line].kind == Kind::condition && !isTrue(find(m_lines[line], m_lines[line].name))))
                continue;
            fill(line + 1, m_lines[line].bodyEnd);
            chosen = true;
        }
        return line + 1;
    }

    static bool isTrue(const QJsonValue& value)
    {
        // For a value of another type, each of these conversions returns an empty default, so only
        // the check for the actual type can succeed. The string "0" is true.
        return value.toBool() || value.toDouble() != 0 || !value.toString().isEmpty() || !value.toArray().isEmpty() ||
               !value.toObject().isEmpty();
    }

    void fillText(const Line& line)
    {
        const QStringView text = line.text;
        qsizetype position = 0;
        for (qsizetype start; (start = text.indexOf(u"<%", position)) >= 0;) {
            const qsizetype end = text.indexOf(u"%>", start);
            if (end < 0)
                line.fail(u"<% without %>"_s);
            result += text.sliced(position, start - position);
            result += valueText(line, text.sliced(start + 2, end - start - 2).toString());
            position = end + 2;
        }
        result += text.sliced(position);
        result += u'\n';
    }

    QString valueText(const Line& line, const QString& place) const
    {
        const QStringList parts = place.split(u'|');
        const QJsonValue value = find(line, parts.first());
        if (!value.isString() && !value.isDouble() && !value.isBool())
            line.fail(u"%1 isn't a string"_s.arg(parts.first()));
        QString text = value.toVariant().toString();
        // Filters run from left to right, each on the result of the previous one.
        for (const QString& name : parts.sliced(1)) {
            const TextTemplateFilter filter = textTemplateFilter(name);
            if (!filter)
                line.fail(u"unknown filter %1"_s.arg(name));
            text = filter(text);
        }
        return text;
    }

    /// Searches the innermost loop first.
    QJsonValue find(const Line& line, const QString& name) const
    {
        const QStringList parts = name.split(u'.');
        const auto variable = std::find_if(m_loopVariables.rbegin(), m_loopVariables.rend(),
                                           [&](const auto& known) { return known.first == parts.first(); });
        QJsonValue value = variable == m_loopVariables.rend() ? m_values.value(parts.first()) : variable->second;
        // A step into something that isn't an object gives an undefined value, which is reported
        // below.
        for (const QString& part : parts.sliced(1))
            value = value.toObject().value(part);
        if (value.isUndefined())
            line.fail(u"unknown name %1"_s.arg(name));
        return value;
    }

    // Only references, so the lines and values must outlive the Filler.
    const std::vector<Line>& m_lines;
    const QJsonObject& m_values;
    std::vector<std::pair<QString, QJsonValue>> m_loopVariables;
};
} // namespace

TextTemplate::TextTemplate(const QString& path)
    : m_lines(std::make_shared<const std::vector<Line>>(readTextTemplate(path)))
{
}

QString TextTemplate::fill(const QJsonObject& values) const
{
    Filler filler(*m_lines, values);
    filler.fill(0, m_lines->size());
    // `fillText` adds a line break after every line, including the last one.
    filler.result.chop(1);
    return filler.result;
}
