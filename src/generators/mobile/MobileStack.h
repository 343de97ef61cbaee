#pragma once

#include "codegen/stack/Stack.h"
#include "generators/mobile/MobileCompletion.h"
#include "generators/mobile/MobileFilePrompts.h"
#include "generators/mobile/repair/RepairPass.h"

/// What all mobile apps have in common: files are planned from entities and screens and written from templates, and the
/// model completes those that contain a marker. Each framework adds its tools, templates, and repairs.
class MobileStack : public Stack
{
public:
    using Stack::Stack;

    StackTraits traits() const override;
    /// Throws an Error if no platform would accept the bundle identifier.
    Task<ToolCheck> checkTools(std::stop_token stop) final;
    /// Doesn't run a tool: the `m_projectFiles` are planned like sources.
    Task<Scaffold> scaffold(QString folder, std::stop_token stop) override;
    QString prompt(Topic topic) const final;
    /// Manifests, models, services, and screens, in this order, so that each prompt can say what already exists.
    QList<PlannedFile> plan(const QStringList& suggestedPaths) const final;
    FileSource source(const PlannedFile& file, const ProjectPart& part) const final;
    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const final;
    QString remark(const PlannedFile& file, const QString& code) const final;
    /// Doesn't touch a file that came complete from a template.
    Repair repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const final;
    QStringList usedFiles(const PlannedFile& file, const ProjectPart& part) const final;

protected:
    /// Also has to set `m_versions` and `m_projectFiles`.
    virtual Task<ToolCheck> findTools(std::stop_token stop) = 0;
    /// Where the model should plan the sources, for frameworks that name this folder after the app.
    virtual QString sourceFolder() const { return {}; }

    /// The files of a design with screens.
    virtual QList<PlannedFile> planFromScreens() const = 0;
    /// The files of a design without screens: the model's paths plus what's missing. Their roles follow
    /// from words in the paths.
    virtual QList<PlannedFile> planFromPaths(const QStringList& suggestedPaths) const = 0;

    /// The finished file, or a skeleton with a marker. Empty if the model writes the file on its own. For a design
    /// without screens, this is called only for the files of entities.
    virtual std::optional<QString> templateText(const PlannedFile& file) const = 0;
    /// What later prompts say about a written model, service, or screen. By default, its
    /// declarations, or "HomeScreen()".
    virtual QString summary(const PlannedFile& file, const QString& text) const;

    /// One of the design's own screens with the names from its skeleton. By default, unchanged.
    virtual ScreenDefinition withCodeNames(const ScreenDefinition& screen) const { return screen; }

    /// False if the reply can't be this file.
    virtual bool isThisFile(const PlannedFile& file, const ScannedCode& reply) const = 0;
    /// Tells the model why the templates can't use this reply. Empty if they can.
    virtual QString rejectionReason(const PlannedFile& file, const ScannedCode& reply) const;
    /// The repairs for every source that a model wrote, in order.
    virtual const QList<RepairPass>& repairPasses() const = 0;
    /// Fixes these errors by rule. Returns nothing if that isn't possible, so the model has to be asked.
    virtual std::optional<QString> fixWithRules(const PlannedFile& file, const QStringList& errors,
                                                const ProjectPart& part) const;
    /// What to add to the repair prompt for these errors.
    virtual QString repairAdvice(const QStringList& errors) const;

    /// The entity or screen that a file is for. Null if it isn't for one.
    const EntityDefinition* entityOf(const PlannedFile& file) const;
    const ScreenDefinition* screenOf(const PlannedFile& file) const;
    /// The identifier from the request, or one made from the app's name.
    QString bundleId() const;

    MobileVersions m_versions;
    /// For frameworks without a tool that creates the project: the contents of build scripts and resources, by path.
    QMap<QString, QString> m_projectFiles;

private:
    /// The text after all `repairPasses`.
    QString repaired(const PlannedFile& file, const QString& text) const;
    /// A screen that people can only open from this one, if the code never calls the skeleton's handler that opens it.
    /// Otherwise empty.
    QString unopenedScreen(const PlannedFile& file, const QString& code) const;
    std::optional<QString> fromTemplate(const PlannedFile& file) const;
    MobileInterfaces interfaces(const PlannedFile& file, const ProjectPart& part) const;
    /// Returns nothing if the file isn't a source, such as a manifest.
    static std::optional<Syntax> syntaxOf(const PlannedFile& file);
};
