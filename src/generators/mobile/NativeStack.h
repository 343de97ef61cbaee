#pragma once

#include "generators/mobile/MobileApp.h"
#include "generators/mobile/MobileStack.h"

/// An app in its platform's own language. Its project doesn't need any tool, so it can be written on any computer.
class NativeStack : public MobileStack
{
public:
    void prepare() final { m_app.emplace(design(), m_naming); }

protected:
    NativeStack(std::shared_ptr<const ProjectDesign> design, MobileNaming naming);

    const MobileApp& app() const { return *m_app; }
    /// Returns the entity with the names that its type has in code. `entity` must be one of the design's own.
    const EntityDefinition& modelOf(const EntityDefinition& entity) const;
    ScreenDefinition withCodeNames(const ScreenDefinition& screen) const final;

    /// Adds a file that a model suggested, unless one with this name is already planned in any folder.
    void addOnce(QList<PlannedFile>& files, const PlannedFile& file) const;

private:
    const MobileNaming m_naming;
    std::optional<MobileApp> m_app; ///< set by `prepare`
};
