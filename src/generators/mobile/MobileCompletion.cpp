/*
 * Prepares the prompts for completing a skeleton and handles the replies. The marker in the
 * skeleton picks the path: a service prompt describes the app's screens, while a screen prompt
 * lists the state and handlers that the framework's patterns find in the skeleton. A reply with
 * just the build method is put into the skeleton by matching brackets. The comparison of bare code
 * lets a caller tell a real completion from a skeleton that came back unchanged.
 */
#include "generators/mobile/MobileCompletion.h"

#include "codegen/names/Plural.h"
#include "generators/mobile/MobileApp.h"
#include "generators/mobile/MobileTraits.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/ScreenFlow.h"

using namespace Qt::StringLiterals;

namespace {
// The names come from the pattern's capture groups, so a pattern must capture nothing but names.
QString namesIn(const ScannedCode& skeleton, QStringView pattern)
{
    const QRegularExpression declaration(pattern.toString(), QRegularExpression::MultilineOption |
                                                                 QRegularExpression::UseUnicodePropertiesOption);
    QStringList names;
    for (const QRegularExpressionMatch& match : skeleton.matches(declaration))
        names << match.capturedTexts().sliced(1);
    // A group that took no part in a match gives an empty string, which would leave a stray comma
    // in the list.
    names.removeAll(QString());
    return names.join(u", ");
}

/// The code without comments and whitespace. Comments in JSX leave empty braces, which are removed, too.
QString bareCode(const ScannedCode& source)
{
    QString code;
    for (qsizetype at = 0; at < source.text().size(); ++at) {
        // Whitespace inside string literals goes as well, so "Add item" and "Additem" count as the
        // same.
        if (source.kindAt(at) != CharacterKind::comment && !source.text().at(at).isSpace())
            code += source.text().at(at);
    }
    return code.remove(u"{}"_s);
}

/// The labels that screens show instead of names: "Meter no." for Meter.serialNumber.
QString labelsOf(const QList<EntityDefinition>& entities)
{
    QStringList labels;
    const auto add = [&](const QString& label, const QString& name) {
        if (!label.isEmpty())
            labels << u"\"%1\" for %2"_s.arg(label, name);
    };
    for (const EntityDefinition& entity : entities) {
        add(entity.label, entity.name);
        for (const FieldDefinition& field : entity.fields)
            add(field.label, entity.name + u'.' + field.name);
    }
    return labels.join(u", ");
}
} // namespace

LLMPlaceholderType MobileCompletion::getLLMPlaceholderType(const QString& text)
{
    if (text.contains(u"__LLM_BUILD_METHOD__"))
        return LLMPlaceholderType::buildMethod;
    return text.contains(u"__LLM_SERVICE_METHODS__") ? LLMPlaceholderType::serviceMethods : LLMPlaceholderType::none;
}

QString MobileCompletion::buildPlaceholderCompletionPrompt(const ProjectDesign& design, const QString& skeleton,
                                                           const ScreenDefinition& screen,
                                                           const MobileInterfaces& interfaces)
{
    const MobileFramework framework = design.request.mobileFramework;
    QJsonObject values = {{u"framework"_s, displayName(framework).toString()},
                          {u"purpose"_s, design.requirements},
                          {u"skeleton"_s, skeleton},
                          {u"modelInterface"_s, interfaces.models},
                          {u"serviceInterface"_s, interfaces.service}};
    if (getLLMPlaceholderType(skeleton) == LLMPlaceholderType::serviceMethods) {
        values[u"screens"] = MobileValues::of(design).value(u"screens");
        return MobileValues::fill(framework, u"prompts/complete-service.txt"_s, values);
    }

    const MobileTraits& traits = MobileTraits::of(framework);
    const ScannedCode code(skeleton, traits.syntax);
    QJsonArray models;
    for (const QString& model : screen.modelsUsed)
        models << QJsonObject{{u"name"_s, model}, {u"plural"_s, pluralize(model)}};
    values[u"screen"] = MobileValues::of(screen);
    values[u"labels"] = labelsOf(design.entities);
    values[u"title"] = MobileApp::label(screen);
    values[u"models"] = models;
    values[u"state"] = namesIn(code, traits.statePattern);
    values[u"handlers"] = namesIn(code, traits.handlerPattern);
    // All forms have buttons. A screen is a keypad only if buttons are the only way to enter something.
    static const QRegularExpression keys(uR"(\b(buttons|keypad|keys)\b)"_s, QRegularExpression::CaseInsensitiveOption);
    const bool usesTextField = ScreenFlow::acceptsText(screen);
    values[u"usesTextField"] = usesTextField;
    // The words have to stand alone: a purpose with "keypad" counts, one with "keyboard" doesn't.
    values[u"usesButtons"] = !usesTextField && (screen.purpose + u' ' + design.request.problemSolving).contains(keys);
    return MobileValues::fill(framework, u"prompts/complete-screen.txt"_s, values);
}

QString MobileCompletion::insertedBuildMethod(const ScannedCode& skeleton, const ScannedCode& reply,
                                              MobileFramework framework)
{
    const QStringView pattern = MobileTraits::of(framework).buildPattern;
    if (pattern.isEmpty())
        return reply.text();
    const QRegularExpression header(pattern.toString());
    const QList<QRegularExpressionMatch> own = skeleton.matches(header);
    const QList<QRegularExpressionMatch> headers = reply.matches(header);
    // The header must be unique in the skeleton, or it's unclear what to replace. If it's inside
    // brackets in the reply, there's a type or function around it, so the reply is taken for a
    // whole file.
    if (own.size() != 1 || headers.isEmpty() || reply.enclosing(headers.first().capturedStart()) >= 0)
        return reply.text();
    const qsizetype begin = own.first().capturedStart();
    // The pattern has to end with the opening bracket, because the search for its partner starts
    // at the last matched character. If the match covers 100 to 119 and the partner is at 300, the
    // characters 100 to 300 are replaced.
    const qsizetype end = skeleton.matchingBracket(own.first().capturedEnd() - 1) + 1;
    return QString(skeleton.text()).replace(begin, end - begin, reply.text().trimmed());
}

QString MobileCompletion::withoutMarkers(QString text)
{
    // Matches a line comment, a block comment, or a block comment in braces. The closing brace is
    // required just when there was an opening one. The text before the marker can't run past the
    // end of a block comment, so a match doesn't start in an earlier comment and delete the code
    // between them. The line break goes, too, which avoids a blank line.
    static const QRegularExpression comment(
        uR"([ \t]*(//.*__LLM_\w+__.*|(\{)?/\*(?:(?!\*/)[\s\S])*__LLM_\w+__[\s\S]*?\*/(?(2)\}))[ \t]*\n?)"_s);
    return text.remove(comment);
}

bool MobileCompletion::isSameCode(const ScannedCode& one, const ScannedCode& other)
{
    return bareCode(one) == bareCode(other);
}
