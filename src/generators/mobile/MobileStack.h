#pragma once

#include "codegen/stack/Stack.h"
#include "generators/mobile/MobileCompletion.h"
#include "generators/mobile/MobileFilePrompts.h"
#include "generators/mobile/repair/RepairPass.h"

/// The road that all mobile apps take: files are planned from entities and screens and written from templates, and the
/// model completes those that hold a marker. A framework brings its tools, its templates and its repairs.
class MobileStack : public Stack
{
public:
    using Stack::Stack;

    StackTraits traits() const override;
    /// Throws an Error for a bundle identifier that no platform takes.
    Task<ToolCheck> checkTools(std::stop_token stop) final;
    /// Runs no tool: the `m_projectFiles` are planned like sources.
    Task<Scaffold> scaffold(QString folder, std::stop_token stop) override;
    QString prompt(Topic topic) const final;
    /// Manifests, models, services and screens in this order, so that each prompt can say what exists.
    QList<PlannedFile> plan(const QStringList& suggested) const final;
    FileSource source(const PlannedFile& file, const ProjectPart& part) const final;
    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const final;
    QString remark(const PlannedFile& file, const QString& code) const final;
    /// Leaves a file alone that came whole from a template.
    Repair repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const final;
    QStringList usedFiles(const PlannedFile& file, const ProjectPart& part) const final;

protected:
    /// Also sets `m_versions` and `m_projectFiles`.
    virtual Task<ToolCheck> findTools(std::stop_token stop) = 0;
    /// Where the model is told to plan the sources, for a framework that names this folder after the app.
    virtual QString sourceFolder() const { return {}; }

    /// The files of a design with screens.
    virtual QList<PlannedFile> planFromScreens() const = 0;
    /// The files of a design without: the model's paths, with roles by their words, made complete.
    virtual QList<PlannedFile> planFromPaths(const QStringList& suggested) const = 0;

    /// A fixed text, or a skeleton with a marker; nothing for a file that the model writes alone. In a design without
    /// screens it is asked only for the files of entities.
    virtual std::optional<QString> templateText(const PlannedFile& file) const = 0;
    /// What later prompts are told of a written model, service or screen; by default its declarations, or
    /// "HomeScreen()".
    virtual QString summary(const PlannedFile& file, const QString& text) const;

    /// One of the design's own screens under the names of its skeleton; by default unchanged.
    virtual ScreenDefinition inCode(const ScreenDefinition& screen) const { return screen; }

    /// False for a reply that can't be this file.
    virtual bool isThisFile(const PlannedFile& file, const ScannedCode& reply) const = 0;
    /// Why the templates can't use this reply, in words for the model; empty when they can.
    virtual QString misfit(const PlannedFile& file, const ScannedCode& reply) const;
    /// The chain that runs over every source that a model wrote.
    virtual const QList<RepairPass>& repairPasses() const = 0;
    /// The text without these errors where rules suffice; else the model is asked.
    virtual std::optional<QString> fixByRule(const PlannedFile& file, const QStringList& errors,
                                             const ProjectPart& part) const;
    /// What a repair prompt adds for these errors.
    virtual QString repairAdvice(const QStringList& errors) const;

    /// The subject of a file; null when it has none of this kind.
    const EntityDefinition* entityOf(const PlannedFile& file) const;
    const ScreenDefinition* screenOf(const PlannedFile& file) const;
    /// The request's, or one that is made of the app's name.
    QString bundleId() const;

    MobileVersions m_versions;
    /// The texts by their paths that make a project where no tool does: build scripts, resources.
    QMap<QString, QString> m_projectFiles;

private:
    /// The text after the `repairPasses`.
    QString repaired(const PlannedFile& file, const QString& text) const;
    /// A screen that only this one leads to, when the code never calls the skeleton's handler for it.
    QString unopenedScreen(const PlannedFile& file, const QString& code) const;
    std::optional<QString> fromTemplate(const PlannedFile& file) const;
    MobileInterfaces interfaces(const PlannedFile& file, const ProjectPart& part) const;
    /// Nothing for a file that is no source, such as a manifest.
    static std::optional<Syntax> syntaxOf(const PlannedFile& file);
};
