#include "codegen/design/MobilePlanning.h"

#include "codegen/design/entities/DataModel.h"

using namespace Qt::StringLiterals;

namespace {
Task<> planDataModel(std::shared_ptr<GenerationRun> run, QString expansion)
{
    ProjectDesign& design = *run->design;
    if (!design.entities.isEmpty()) {
        design.modelDesign = DataModel::designText(design.entities, &FieldType::text);
        run->log(u"✓ Using pre-approved data model with %1 entities"_s.arg(design.entities.size()));
        co_return;
    }
    run->delegate->generationDidProgress(qtTrId("codeGen.planningPhase"), qtTrId("codeGen.designingModels"),
                                         u"Asking AI to design data models first"_s);
    design.entities = DataModel::parseEntitiesFromRequirements(expansion);
    if (design.entities.isEmpty()) {
        design.modelDesign = co_await askAbout(run, Topic::dataModel);
        // Asked for nothing else, the model may leave out the heading.
        for (const QString& heading : {QString(), u"DATA MODELS:\n"_s}) {
            if (design.entities.isEmpty())
                design.entities = DataModel::parseEntitiesFromRequirements(heading + design.modelDesign);
        }
    }
    if (!design.entities.isEmpty())
        design.modelDesign = DataModel::designText(design.entities, &FieldType::text);
    run->log(u"✓ Data models designed"_s);
}

Task<> planScreens(std::shared_ptr<GenerationRun> run)
{
    ProjectDesign& design = *run->design;
    const QStringList taken = run->parts.first()->stack->traits().takenNames;
    if (!design.screens.isEmpty()) {
        design.screens = ScreenDefinition::fitToApp(design.screens, design.entities, taken);
        design.architecture = ScreenDefinition::buildArchitecturePlan(design.screens, u"BottomNavigationBar"_s);
        run->log(u"✓ Using pre-approved screen design with %1 screens"_s.arg(design.screens.size()));
        co_return;
    }
    run->delegate->generationDidProgress(qtTrId("codeGen.planningPhase"), qtTrId("codeGen.designingScreens"),
                                         u"Asking AI to design screen layout"_s);
    design.architecture = co_await askAbout(run, Topic::screens);
    design.screens =
        ScreenDefinition::fitToApp(ScreenDefinition::parseFromDesign(design.architecture), design.entities, taken);
    if (design.screens.isEmpty())
        run->log(u"⚠ The design names no screens, so the model plans the files itself"_s, GenerationLogStyle::warning);
    else
        run->log(u"✓ Screen design complete with %1 screens"_s.arg(design.screens.size()));
}
} // namespace

Task<> planMobileApp(std::shared_ptr<GenerationRun> run, QString expansion)
{
    co_await planDataModel(run, expansion);
    co_await planScreens(run);
}
