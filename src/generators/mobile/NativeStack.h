#pragma once

#include "generators/mobile/MobileApp.h"
#include "generators/mobile/MobileStack.h"

/// An app in its platform's own language. No tool makes its project, so that it can be written on any machine.
class NativeStack : public MobileStack
{
public:
    void prepare() final { m_app.emplace(design(), m_naming); }

protected:
    NativeStack(std::shared_ptr<const ProjectDesign> design, MobileNaming naming);

    const MobileApp& app() const { return *m_app; }
    /// One of the design's own entities under the names of its type.
    const EntityDefinition& modelOf(const EntityDefinition& entity) const;
    ScreenDefinition inCode(const ScreenDefinition& screen) const final;

    /// Adds a file that a model suggested, unless one of that name is planned in any folder.
    void addOnce(QList<PlannedFile>& files, const PlannedFile& file) const;

private:
    const MobileNaming m_naming;
    std::optional<MobileApp> m_app; ///< from `prepare` on
};
