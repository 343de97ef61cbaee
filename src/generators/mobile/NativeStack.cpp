/*
 * Finds the counterparts with code names for the design's entities and screens by their position,
 * so `prepare` has to create the app first.
 */
#include "generators/mobile/NativeStack.h"

#include <algorithm>

NativeStack::NativeStack(std::shared_ptr<const ProjectDesign> design, MobileNaming naming)
    : MobileStack(std::move(design)), m_naming(naming)
{
}

const EntityDefinition& NativeStack::modelOf(const EntityDefinition& entity) const
{
    // The address gives the index, so a copy of an entity won't do.
    return app().models[&entity - design().entities.data()];
}

ScreenDefinition NativeStack::withCodeNames(const ScreenDefinition& screen) const
{
    ScreenDefinition named = app().screens[&screen - design().screens.data()];
    named.modelsUsed = MobileApp::modelsFor(named, app().models);
    return named;
}

void NativeStack::addOnce(QList<PlannedFile>& files, const PlannedFile& file) const
{
    // Compares only file names, without case: "a/User.kt" and "b/user.kt" are namesakes.
    const auto isNamesake = [&](const QString& path) {
        return path.section(u'/', -1).compare(file.path.section(u'/', -1), Qt::CaseInsensitive) == 0;
    };
    if (std::ranges::none_of(files, isNamesake, &PlannedFile::path) &&
        std::ranges::none_of(m_projectFiles.keys(), isNamesake))
        files << file;
}
