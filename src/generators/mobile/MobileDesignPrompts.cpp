/*
 * Turns a design into the prompts that concern the app as a whole, from the data model to the
 * README. Most start from one shared set of values, add what their own template needs, and have
 * the template filled in. The framework comes in through its traits among the values, or as an
 * argument when the text is filled in for one framework. The screen prompt uses the design's model
 * text, and the refinement prompt its screens, so those have to be in the design first.
 */
#include "generators/mobile/MobileDesignPrompts.h"

#include "codegen/design/entities/ModelDesignSupport.h"
#include "codegen/names/AppIdentifier.h"
#include "generators/mobile/MobileTraits.h"
#include "generators/mobile/MobileValues.h"

using namespace Qt::StringLiterals;

namespace {
// Callers add their own keys to this object before they fill a template, so a key that is already
// used here would be overwritten.
QJsonObject valuesOf(const ProjectDesign& design)
{
    const MobileTraits& traits = MobileTraits::of(design.request.mobileFramework);
    QJsonObject values = MobileValues::of(design);
    values[u"label"] = traits.label.toString();
    values[u"elements"] = traits.elements.toString();
    values[u"exampleElements"] = traits.exampleElements.toString();
    values[u"suffix"] = traits.screenSuffix.toString();
    values[u"isSwiftUI"] = design.request.mobileFramework == MobileFramework::swiftUI;
    return values;
}
} // namespace

QString MobileDesignPrompts::getDataModelDesignPrompt(const ProjectDesign& design)
{
    const MobileTraits& traits = MobileTraits::of(design.request.mobileFramework);
    QJsonObject values = valuesOf(design);
    values[u"earlierModel"] = ModelDesignSupport::earlierModelText(design.request);
    // For a framework that doesn't name competitors, the value is empty rather than absent, so the
    // template gets the same keys either way.
    values[u"competitors"] = traits.namesCompetitors ? design.request.competitors : QString();
    values[u"modelsPath"] = traits.modelsPath.toString();
    values[u"servicesPath"] = traits.servicesPath.toString();
    values[u"serviceCall"] = traits.serviceCall.toString();
    return MobileValues::fill(u"prompts/data-model.txt"_s, values);
}

QString MobileDesignPrompts::getScreenDesignPrompt(const ProjectDesign& design)
{
    QJsonObject values = valuesOf(design);
    values[u"modelDesign"] = design.modelDesign;
    const QList<ScreenDefinition>& earlier = design.request.earlierScreens;
    values[u"earlierScreens"] = earlier.isEmpty() ? QString() : ScreenDefinition::formatForPrompt(earlier).trimmed();
    // This text is filled in first because it goes into the template below as a value.
    values[u"elementNames"] = MobileValues::fill(design.request.mobileFramework, u"prompts/element-names.txt"_s, {});
    return MobileValues::fill(u"prompts/screen-design.txt"_s, values);
}

QString MobileDesignPrompts::getScreenRefinementPrompt(const ProjectDesign& design, const QString& feedback)
{
    QJsonObject values = valuesOf(design);
    values[u"current"] = ScreenDefinition::formatForPrompt(design.screens);
    values[u"feedback"] = feedback;
    return MobileValues::fill(u"prompts/screen-refinement.txt"_s, values);
}

QString MobileDesignPrompts::getFileListPrompt(const ProjectDesign& design, const QString& sourceFolder,
                                               const QString& frameworkVersion)
{
    QJsonObject values = valuesOf(design);
    const QString example = AppIdentifier::exampleOrganization.toString();
    const QString bundleId = design.request.bundleId;
    values[u"folder"] = sourceFolder;
    values[u"version"] = frameworkVersion;
    // Set just when the app has an identifier outside the example organization. Without an
    // identifier, or with one that starts with the example, it's empty.
    values[u"foreignPrefix"] = bundleId.isEmpty() || bundleId.startsWith(example) ? QString() : example;
    return MobileValues::fill(design.request.mobileFramework, u"prompts/file-list.txt"_s, values);
}

QString MobileDesignPrompts::getStartInstructions(const ProjectDesign& design, const QString& folder,
                                                  const MobileVersions& versions)
{
    // The item ends with its own line break because the template's text follows directly. An empty
    // folder adds nothing, not even a blank line.
    const QString place = folder.isEmpty()
                              ? QString()
                              : u"- It's in the folder %1 next to the README. Run all commands there\n"_s.arg(folder);
    return place +
           MobileValues::fill(design.request.mobileFramework, u"prompts/start.txt"_s,
                              {{u"version"_s, versions.framework}, {u"secondaryVersion"_s, versions.secondary}});
}

QString MobileDesignPrompts::getReadmePrompt(const ProjectDesign& design, const QStringList& files,
                                             const QString& startInstructions)
{
    QJsonObject values = valuesOf(design);
    values[u"framework"] = displayName(design.request.mobileFramework).toString();
    values[u"start"] = startInstructions;
    values[u"files"] = QJsonArray::fromStringList(files);
    return MobileValues::fill(u"prompts/readme.txt"_s, values);
}
