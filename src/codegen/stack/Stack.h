#pragma once

#include "base/Task.h"
#include "codegen/design/ProjectDesign.h"
#include "codegen/files/Decomposition.h"
#include "codegen/GenerationLogStyle.h"
#include "codegen/ProjectPart.h"
#include "codegen/stack/StackTraits.h"

#include <functional>

/// Which developer tools a stack finds on this machine.
struct ToolCheck
{
    QString name;                   ///< of the stack or, when something is missing, of that
    QString missingToCreate = {};   ///< what is needed before anything can be made, and how to get it; ends the run
    QString missingToValidate = {}; ///< what is needed to check the result; the project is made all the same
};

/// What a stack's own tool has laid down before any file is written.
struct Scaffold
{
    QString folder;         ///< the full path of the folder that the part is made in
    QStringList files = {}; ///< relative to it; the run may replace them
};

/// What the finished project still needed.
struct StackFinish
{
    QStringList addedFiles = {}; ///< such as a compiled program
    QString warning = {};        ///< what the user must do before the result runs
};

/// What a model can be asked while a project is planned.
enum class Topic { requirements, dataModel, architecture, screens, fileList };

/// All that is particular to one kind of project, made for one run. The run owns the stages, the questions to the model
/// and every write; a stack answers with data and runs its own tools. The calls stand in the order of a run. Paths are
/// relative to the folder of the part.
class Stack
{
public:
    using Log = std::function<void(const QString& line, GenerationLogStyle style)>;

    explicit Stack(std::shared_ptr<const ProjectDesign> design) : m_design(std::move(design)) {}
    virtual ~Stack() = default;

    /// Where it tells what its tools are doing.
    void setLog(Log log) { m_log = std::move(log); }

    virtual StackTraits traits() const = 0;
    virtual Task<ToolCheck> checkTools(std::stop_token stop) = 0;
    /// Has the stack's own tool begin the project in a folder that exists.
    virtual Task<Scaffold> scaffold(QString folder, std::stop_token stop);

    /// Empty for what the model isn't asked. Of several parts, the first one's stack plans for all, but each is
    /// asked for its own `fileList`.
    virtual QString prompt(Topic topic) const;
    /// Planning has settled the design. Whatever a stack derives from all of it is made here.
    virtual void prepare() {}
    /// The files to write, in their order: the model's list, if one was asked for, made complete.
    virtual QList<PlannedFile> plan(const QStringList& suggested) const = 0;

    /// Asked at the file's turn, when the part holds the texts before it; of the first part also for the README.
    virtual FileSource source(const PlannedFile& file, const ProjectPart& part) const = 0;
    /// Whether a file whose source is a ladder is first tried piece by piece; by default never.
    virtual bool shouldDecomposeFile(const PlannedFile& file, bool isSmallModel) const;
    /// How that is done, if it can be. A repair by the model begins with it, too, whatever the model's size.
    virtual std::optional<Decomposition> decomposition(const PlannedFile& file, const ProjectPart& part) const;
    /// Asks for the rest of a file that was cut off behind this code; by default with the general prompt.
    virtual QString continuationPrompt(const PlannedFile& file, const QString& code) const;
    /// The text to write for a cleaned and complete reply, with the stack's corrections; nothing when the reply isn't
    /// this file. `before` is the text that it would replace.
    virtual std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const;

    /// Why the model is asked for the file again, for the next prompt: `accept` refuses this code, or would rather have
    /// a better one. Empty when there is nothing to say.
    virtual QString remark(const PlannedFile& file, const QString& code) const;

    /// Installs what the part depends on. After `notChecked` it goes on like a part without tools.
    virtual Task<BuildResult> install(ProjectPart part, std::stop_token stop);
    /// Asks for a manifest with which a failed installation works; empty when the model isn't asked.
    virtual QString manifestFixPrompt(const QString& manifest, const BuildResult& failure) const;
    virtual Task<BuildResult> check(ProjectPart part, std::stop_token stop) = 0;
    /// By default the model is asked once, with the general prompt and the `usedFiles`.
    virtual Repair repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const;
    /// The part's own files that this one imports or depends on, the most important first; by default none.
    virtual QStringList usedFiles(const PlannedFile& file, const ProjectPart& part) const;

    /// Makes the written files ready for use: compiles them, marks them executable.
    virtual Task<StackFinish> finish(ProjectPart part, std::stop_token stop);

protected:
    const ProjectDesign& design() const { return *m_design; }
    const CodeGenerationRequest& request() const { return m_design->request; }
    void log(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal) const { m_log(line, style); }

private:
    const std::shared_ptr<const ProjectDesign> m_design;
    Log m_log = [](const QString&, GenerationLogStyle) {};
};

/// The stacks of a project, one for each part, in the order in which they are made.
using Stacks = QList<std::shared_ptr<Stack>>;
