#include "codegen/files/FileRequest.h"

#include "ai/ReasoningBlocks.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/files/replies/CodeParser.h"
#include "codegen/files/replies/Continuation.h"
#include "codegen/names/NamesOf.h"

#include <numeric>
#include <QFileInfo>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
bool isJson(const QString& text)
{
    try {
        Json::parse(text.toUtf8());
        return true;
    } catch (const JsonError&) {
        return false;
    }
}

/// The text to write to the file. Empty if the code doesn't belong in this file.
std::optional<QString> accepted(const FileRequest& file, const QString& code)
{
    if (file.planned.path.endsWith(u".json", Qt::CaseInsensitive) && !isJson(code))
        return {};
    // The stack may merge the code into the rest of the file.
    const std::optional<QString> text = file.stack->accept(file.planned, code, file.replacedText);
    return text && file.isFragment(file.mayShrink ? code : *text) ? std::nullopt : text;
}

/// The first code block that can be the file, otherwise the most likely one.
QString codeIn(const FileRequest& file, const AIReply& reply)
{
    const QStringList candidates =
        CodeParser::candidates(reply.text, file.stack->traits().codePatterns, file.planned.path);
    for (const QString& code : candidates) {
        if (!reply.isCutOff && CodeParser::isValidCodeResponse(code, file.replacedText) && accepted(file, code))
            return code;
    }
    return candidates.value(0);
}

FileReply unusable(const FileRequest& file, const QString& text)
{
    if (file.isFragment(text)) {
        const QString wholeFile =
            u"It wasn't the whole file, which starts with \"%1\". Return the complete file, including the parts that "
            "don't change."_s;
        return {text, false, wholeFile.arg(file.replacedText.section(u'\n', 0, 0))};
    }
    if (const QString omission = CodeParser::findOmission(text); !omission.isEmpty())
        return {text, false,
                u"Code seems to be missing at \"%1\". Return the complete file, without that line."_s.arg(omission)};
    return {text, false, file.stack->remark(file.planned, text)};
}

/// The entities that the screen uses, and those that they refer to. For other files, all entities.
QList<EntityDefinition> entitiesOn(const QString& screenName, const ProjectDesign& design)
{
    QList<EntityDefinition> entities = design.entities;
    const auto screen = std::ranges::find(design.screens, screenName, &ScreenDefinition::name);
    if (screen == design.screens.end() || screen->modelsUsed.isEmpty())
        return entities;
    QStringList names = screen->modelsUsed;
    for (const EntityDefinition& entity : design.entities) {
        for (const FieldDefinition& field : entity.fields) {
            if (screen->modelsUsed.contains(entity.name))
                names << field.type.entity;
        }
    }
    entities.removeIf([&](const EntityDefinition& entity) { return !names.contains(entity.name); });
    return entities;
}

/// The total length of all different lines, so that a file that the model wrote twice counts only once.
qsizetype contentSize(const QString& text)
{
    QSet<QString> lines;
    for (const QString& line : text.split(u'\n'))
        lines << line.trimmed();
    return std::accumulate(lines.begin(), lines.end(), qsizetype(0),
                           [](qsizetype size, const QString& line) { return size + line.size(); });
}
} // namespace

bool FileRequest::isFragment(const QString& text) const
{
    constexpr QStringView interpreter = u"#!";
    if (!replacesFile || contentSize(text) >= contentSize(replacedText) / 2)
        return false;
    const bool isSameLanguage = QFileInfo(earlierName(*run, planned)).suffix() == QFileInfo(planned.path).suffix();
    return !mayShrink || (isSameLanguage && replacedText.startsWith(interpreter) && !text.contains(interpreter));
}

QList<FieldDefinition> FileRequest::lostFields(const QString& screen) const
{
    QList<FieldDefinition> fields;
    for (const EntityDefinition& entity : entitiesOn(planned.subject, *run->design)) {
        for (const FieldDefinition& field : entity.fields) {
            // Ignores styles (`styles.title`), and names that start with the dot (`.title`).
            const QRegularExpression use(uR"((?<!styles|[\s(])\.%1\b)"_s.arg(field.name),
                                         QRegularExpression::UseUnicodePropertiesOption);
            if (earlierScreen.contains(use) && !screen.contains(use) && !namesake(fields, field.name))
                fields << field;
        }
    }
    return fields;
}

void FileRequest::log(const QString& line) const
{
    if (service == run->service)
        run->log(line);
}

Task<FileReply> requestFile(FileRequest file, QString prompt)
{
    if (!file.remark.isEmpty())
        prompt += u"\n\nAn earlier reply to this couldn't be used: "_s + file.remark;
    const AIReply reply = co_await askModel(file.run, file.service, prompt);
    QString code = codeIn(file, reply);
    logLine(QStringLiteral("🧹 [CodeGen] After cleanCodeResponse: %1 chars (was %2)")
                .arg(characterCount(code))
                .arg(characterCount(reply.text)));
    if (!CodeParser::isValidCodeResponse(code, file.replacedText))
        co_return unusable(file, code.isEmpty() ? withoutReasoning(reply.text) : code); // the reply may be a question
    // Complete the code before the stack checks it. Otherwise, the stack would only complain about the missing end.
    const std::optional<QString> completeCode = co_await requestCodeCompletion(file, reply, code, prompt);
    if (!completeCode)
        co_return unusable(file, code);
    code = *completeCode;
    const std::optional<QString> text = accepted(file, code);
    if (!text)
        co_return unusable(file, code);
    QString remark = file.stack->remark(file.planned, *text);
    if (const QStringList lost = namesOf(file.lostFields(*text)); remark.isEmpty() && !lost.isEmpty())
        remark = u"It no longer shows %1. Keep that, unless the description says otherwise."_s.arg(lost.join(u", "));
    co_return {*text, true, remark};
}
