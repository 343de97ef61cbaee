/*
 * Plans an app in two steps that both write to the run's shared design: first the entities, then
 * the screens. The order matters, because screens are fitted to the entities and dropped or added
 * depending on them. Each step is short if the design already has approved entities or screens;
 * otherwise, it parses what the model says and combines it with what earlier requests left.
 */
#include "codegen/design/MobilePlanning.h"

#include "codegen/design/CompleteDataModel.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/screens/ScreenPattern.h"
#include "codegen/names/NamesOf.h"

using namespace Qt::StringLiterals;

namespace {
Task<> planDataModel(std::shared_ptr<GenerationRun> run, QString expansion)
{
    // The coroutine holds its own pointer to the run, which keeps the run alive while it waits for
    // the model.
    ProjectDesign& design = *run->design;
    if (!design.entities.isEmpty()) {
        design.modelDesign = DataModel::designText(design.entities, &FieldType::text);
        run->log(u"✓ Using pre-approved data model with %1 entities"_s.arg(design.entities.size()));
        co_return;
    }
    run->delegate->generationDidProgress(qtTrId("codeGen.planningPhase"), qtTrId("codeGen.designingModels"),
                                         u"Asking AI to design data models first"_s);
    design.entities = completeDataModel(design.request, expansion);
    if (design.entities.isEmpty()) {
        // The raw answer is stored first. If no entities can be parsed from it, this text remains
        // as the design; otherwise, it's replaced below by the text made from the entities.
        design.modelDesign = co_await askAbout(run, Topic::dataModel);
        design.entities = DataModel::parseAnswer(design.modelDesign);
    }
    if (!design.entities.isEmpty())
        design.modelDesign = DataModel::designText(design.entities, &FieldType::text);
    run->log(u"✓ Data models designed"_s);
}

/// A screen is dropped when the last entity that it shows is gone.
QList<ScreenDefinition> remainingScreens(const ProjectDesign& design)
{
    QList<ScreenDefinition> screens = design.request.earlierScreens;
    screens.removeIf([known = namesOf(design.entities)](const ScreenDefinition& screen) {
        // What a screen is opened with counts more than what else it uses: one opened with an
        // Order goes when Order is gone, even if it also shows Customers. Without such an item,
        // one remaining entity is enough to keep it. A screen that uses no entities stays.
        const QString item = screen.openedWith.value_or(QString());
        const QStringList shown = item.isEmpty() ? screen.modelsUsed : QStringList(item);
        return !shown.isEmpty() && std::ranges::none_of(shown, [&](const auto& name) { return known.contains(name); });
    });
    return screens;
}

/// Nobody knows which screens the app had before, so stored records that aren't on any screen get the usual ones.
QList<ScreenDefinition> withVisibleRecords(const ProjectDesign& design, QList<ScreenDefinition> screens)
{
    // The library must contain this ID, as the result of the search is used without a check.
    static const ScreenPattern& list = *std::ranges::find(ScreenPattern::library(), u"crud_list"_s, &ScreenPattern::id);
    for (const EntityDefinition& entity : design.request.earlierEntities) {
        const auto shows = [&](const ScreenDefinition& screen) { return screen.modelsUsed.contains(entity.name); };
        // Entities that are new in this request aren't handled here. `screens` grows in the loop,
        // so a screen generated for one entity can also cover a later one.
        if (namesOf(design.entities).contains(entity.name) && std::ranges::none_of(screens, shows))
            screens << list.generateScreens(entity.name);
    }
    return screens;
}

Task<> planScreens(std::shared_ptr<GenerationRun> run)
{
    ProjectDesign& design = *run->design;
    const QStringList takenNames = run->parts.first()->stack->traits().takenNames;
    if (!design.screens.isEmpty()) {
        // Approved screens are fitted, too, and the plan is built from the result, so that both
        // name the same screens.
        design.screens = ScreenDefinition::fitToApp(design.screens, design.entities, takenNames);
        design.architecture = ScreenDefinition::buildArchitecturePlan(design.screens, u"BottomNavigationBar"_s);
        run->log(u"✓ Using pre-approved screen design with %1 screens"_s.arg(design.screens.size()));
        co_return;
    }
    run->delegate->generationDidProgress(qtTrId("codeGen.planningPhase"), qtTrId("codeGen.designingScreens"),
                                         u"Asking AI to design screen layout"_s);
    design.architecture = co_await askAbout(run, Topic::screens);
    const auto fitted = [&](const QList<ScreenDefinition>& screens) {
        return ScreenDefinition::fitToApp(screens, design.entities, takenNames);
    };
    // The remaining screens are passed along because the answer may mention only those that
    // change.
    design.screens = fitted(ScreenDefinition::parseFromDesign(design.architecture, remainingScreens(design)));
    const bool isChange = !design.request.earlierEntities.isEmpty() || !design.request.earlierScreens.isEmpty();
    // With earlier screens known, a record without a screen is no accident of missing data, so
    // nothing is added. The longer list is fitted again, since the generated screens haven't been
    // checked against the entities and taken names yet.
    if (design.request.earlierScreens.isEmpty())
        design.screens = fitted(withVisibleRecords(design, design.screens));
    if (isChange) // the answer may have only some of the screens
        design.architecture = ScreenDefinition::buildArchitecturePlan(design.screens, u"BottomNavigationBar"_s);
    if (design.screens.isEmpty())
        run->log(u"⚠ The design doesn't list any screens, so the model plans the files itself"_s,
                 GenerationLogStyle::warning);
    else
        run->log(u"✓ Screen design complete with %1 screens"_s.arg(design.screens.size()));
}
} // namespace

Task<> planMobileApp(std::shared_ptr<GenerationRun> run, QString expansion)
{
    co_await planDataModel(run, expansion);
    co_await planScreens(run);
}
