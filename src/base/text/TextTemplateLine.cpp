/*
 * Reads a template into a flat list, in which each line that opens a block knows where its body
 * ends. The Reader appends the lines in order and keeps a stack of open blocks, and `elif`,
 * `else`, and `end` close the one on top. Included files are read recursively into the same list.
 * `finish` has to come last, because only then is it certain that an `end` is missing.
 */
#include "base/text/TextTemplateLine.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/text/TextTemplate.h"

#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Line = TextTemplateLine;
using Kind = Line::Kind;

namespace {
class Reader
{
public:
    std::vector<Line> lines;

    void read(const QString& path, const QString& indentation = {})
    {
        QString content = QString::fromUtf8(readFile(path));
        // Otherwise, `split` would return an additional empty line.
        if (content.endsWith(u'\n'))
            content.chop(1);
        int number = 0;
        for (const QString& text : content.split(u'\n')) {
            Line line{.file = path, .number = ++number};
            // A directive can only have whitespace before its %%. Anywhere else, %% is ordinary
            // text.
            const qsizetype start = text.indexOf(u"%%");
            if (start >= 0 && QStringView(text).first(start).trimmed().isEmpty()) {
                readDirective(std::move(line), text.sliced(start + 2).trimmed(), indentation + text.first(start));
            } else {
                // Empty lines aren't indented, so an include doesn't add trailing spaces to them.
                line.text = text.isEmpty() ? text : indentation + text;
                lines.push_back(std::move(line));
            }
        }
    }

    void finish() const
    {
        if (!m_openBlocks.empty())
            lines[m_openBlocks.back()].fail(u"missing end"_s);
    }

private:
    void readDirective(Line line, const QString& directive, const QString& indentation)
    {
        // In "for field in entity.fields", the word is "for". The name is everything after it
        // until `readLoop` takes it apart.
        const QString word = directive.section(u' ', 0, 0);
        line.name = directive.section(u' ', 1).trimmed();
        if (word == u"include")
            return include(line, indentation);

        static const QHash<QString, Kind> kinds{{u"for"_s, Kind::loop},
                                                {u"if"_s, Kind::condition},
                                                {u"elif"_s, Kind::condition},
                                                {u"else"_s, Kind::otherwise},
                                                {u"end"_s, Kind::end}};
        if (!kinds.contains(word))
            line.fail(u"unknown directive %1"_s.arg(word));
        line.kind = kinds.value(word);
        if (line.kind == Kind::loop)
            readLoop(line);

        // `elif` and `else` close the previous branch and open their own. With `if` at index 0,
        // `else` at 2, and `end` at 4, the first body ends at 2 and the second at 4. Only a
        // `condition` can be continued, so nothing but `end` can follow `else`, and a loop can't
        // have an `else`.
        if (word == u"elif" || word == u"else" || word == u"end") {
            if (m_openBlocks.empty() || (word != u"end" && lines[m_openBlocks.back()].kind != Kind::condition))
                line.fail(u"unexpected %1"_s.arg(word));
            lines[m_openBlocks.back()].bodyEnd = lines.size();
            m_openBlocks.pop_back();
        }
        // This is the index that the line gets when it's added below.
        if (word != u"end")
            m_openBlocks.push_back(lines.size());
        lines.push_back(std::move(line));
    }

    static void readLoop(Line& line)
    {
        // The third group includes the quotation marks, because the `join` text is parsed as a
        // JSON string.
        static const QRegularExpression form(uR"(^(\w+) in (\S+)(?: join (".*"))?$)"_s);
        const auto match = form.match(line.name);
        if (!match.hasMatch())
            line.fail(u"not a loop"_s);
        line.text = match.captured(1);
        line.name = match.captured(2);
        try {
            if (match.hasCaptured(3))
                line.join = Json::parse(match.captured(3).toUtf8()).toString();
        } catch (const JsonError& error) {
            line.fail(error.message());
        }
    }

    void include(const Line& line, const QString& indentation)
    {
        // This is the depth, not the number of files, as it's lowered again after each include.
        // The 21st level fails, which ends a circle of includes.
        if (++m_includeDepth > 20)
            line.fail(u"%1 includes itself"_s.arg(line.name));
        // Starts at the file that contains this line, which may itself be an included one.
        QDir folder = QFileInfo(line.file).absoluteDir();
        while (!folder.exists(line.name)) {
            if (!folder.cdUp())
                line.fail(u"missing file %1"_s.arg(line.name));
        }
        read(folder.filePath(line.name), indentation);
        --m_includeDepth;
    }

    std::vector<size_t> m_openBlocks;
    int m_includeDepth = 0;
};
} // namespace

std::vector<Line> readTextTemplate(const QString& path)
{
    Reader reader;
    reader.read(path);
    reader.finish();
    // A member isn't moved implicitly when it's returned, so the list would be copied without
    // this.
    return std::move(reader.lines);
}

void Line::fail(const QString& reason) const
{
    throw TextTemplateError(u"%1:%2: %3"_s.arg(file).arg(number).arg(reason));
}
