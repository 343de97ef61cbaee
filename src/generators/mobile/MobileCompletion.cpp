#include "generators/mobile/MobileCompletion.h"

#include "codegen/names/Plural.h"
#include "generators/mobile/MobileTraits.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/repair/ScannedCode.h"

using namespace Qt::StringLiterals;

namespace {
QString namesIn(const ScannedCode& skeleton, QStringView pattern)
{
    const QRegularExpression declaration(pattern.toString(), QRegularExpression::MultilineOption |
                                                                 QRegularExpression::UseUnicodePropertiesOption);
    QStringList names;
    for (const QRegularExpressionMatch& match : skeleton.matches(declaration))
        names << match.capturedTexts().sliced(1);
    names.removeAll(QString());
    return names.join(u", ");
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
    QJsonObject values = {{u"purpose"_s, design.requirements},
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
    values[u"models"] = models;
    values[u"state"] = namesIn(code, traits.statePattern);
    values[u"handlers"] = namesIn(code, traits.handlerPattern);
    values[u"usesButtons"] =
        screen.uiElements.contains(u"Button") && (screen.purpose.contains(u"button", Qt::CaseInsensitive) ||
                                                  design.requirements.contains(u"button", Qt::CaseInsensitive));
    values[u"usesTextField"] = screen.uiElements.contains(u"TextField") || screen.uiElements.contains(u"Form");
    return MobileValues::fill(framework, u"prompts/complete-screen.txt"_s, values);
}
