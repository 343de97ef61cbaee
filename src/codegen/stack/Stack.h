#pragma once

#include "base/Task.h"
#include "codegen/design/ProjectDesign.h"
#include "codegen/files/Decomposition.h"
#include "codegen/GenerationLogStyle.h"
#include "codegen/ProjectPart.h"
#include "codegen/stack/StackTraits.h"

#include <functional>

/// The developer tools that a stack found on this computer.
struct ToolCheck
{
    QString name;                      ///< of the stack or, if something is missing, of the missing tool
    QString missingForCreation = {};   ///< a tool that creates the project, and how to get it; ends the run
    QString missingForValidation = {}; ///< a tool that checks the result; the project is generated anyway
};

/// What a stack's own tool created before any file was written.
struct Scaffold
{
    QString folder;         ///< the full path of the part's folder
    QStringList files = {}; ///< relative to the folder; the run may replace them
};

/// What finishing the project has added, or still requires.
struct StackFinish
{
    QStringList addedFiles = {}; ///< such as a compiled program
    QString warning = {};        ///< what the user has to do before the result runs
};

/// What a model can be asked about while a project is planned.
enum class Topic { requirements, dataModel, architecture, screens, fileList };

/// Everything that is specific to one kind of project. A stack is made for one run. The run owns the stages, the
/// questions to the model, and every write; a stack answers with data and runs its own tools. The functions are in the
/// order in which a run calls them. Paths are relative to the part's folder.
class Stack
{
public:
    using Log = std::function<void(const QString& line, GenerationLogStyle style)>;

    explicit Stack(std::shared_ptr<const ProjectDesign> design) : m_design(std::move(design)) {}
    virtual ~Stack() = default;

    /// Sets where the stack reports what its tools are doing.
    void setLog(Log log) { m_log = std::move(log); }

    virtual StackTraits traits() const = 0;
    virtual Task<ToolCheck> checkTools(std::stop_token stop) = 0;
    /// Lets the stack's own tool start the project in an existing folder.
    virtual Task<Scaffold> scaffold(QString folder, std::stop_token stop);

    /// The prompt for this topic. Empty if the model isn't asked. If there are several parts, the first one's stack
    /// plans for all of them, but each is asked for its own `fileList`.
    virtual QString prompt(Topic topic) const;
    /// Called once planning has settled the design. Override this to derive anything from the design.
    virtual void prepare() {}
    /// The files to write, in order. If the model was asked for a list, the stack completes it.
    virtual QList<PlannedFile> plan(const QStringList& suggestedPaths) const = 0;

    /// Called right before the file is written, after all earlier ones. The first part also has to provide the README.
    virtual FileSource source(const PlannedFile& file, const ProjectPart& part) const = 0;
    /// Whether to try a file piece by piece before its ladder of prompts. By default, never.
    virtual bool shouldDecomposeFile(const PlannedFile& file, bool isSmallModel) const;
    /// How to write the file in pieces, if possible. The last attempt to repair a file uses these pieces, too, even
    /// with a large model.
    virtual std::optional<Decomposition> decomposition(const PlannedFile& file, const ProjectPart& part) const;
    /// Asks for the rest of a file that was cut off after this code. By default, with the general prompt.
    virtual QString continuationPrompt(const PlannedFile& file, const QString& code) const;
    /// The text to write for a cleaned and complete reply, with the stack's corrections. Empty if the reply isn't this
    /// file. `before` is the text that the reply would replace.
    virtual std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const;

    /// Tells the model in the next prompt why it's asked for the file again: `accept` refuses this code, or the code
    /// could be better. Empty if there's nothing to say.
    virtual QString remark(const PlannedFile& file, const QString& code) const;

    /// Installs what the part depends on. After `notChecked`, the run continues as if the tools were missing.
    virtual Task<BuildResult> install(ProjectPart part, std::stop_token stop);
    /// Asks for a manifest that makes a failed installation work. Empty if the model isn't asked.
    virtual QString manifestFixPrompt(const QString& manifest, const BuildResult& failure) const;
    virtual Task<BuildResult> check(ProjectPart part, std::stop_token stop) = 0;
    /// By default, the model is asked once, with the general prompt and the `usedFiles`.
    virtual Repair repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const;
    /// The part's own files that this one imports or depends on, the most important first. By default, none.
    virtual QStringList usedFiles(const PlannedFile& file, const ProjectPart& part) const;

    /// Makes the written files ready to use: compiles them, or marks them as executable.
    virtual Task<StackFinish> finish(ProjectPart part, std::stop_token stop);

protected:
    const ProjectDesign& design() const { return *m_design; }
    const CodeGenerationRequest& request() const { return m_design->request; }
    void log(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal) const { m_log(line, style); }

private:
    const std::shared_ptr<const ProjectDesign> m_design;
    Log m_log = [](const QString&, GenerationLogStyle) {};
};

/// The stacks of a project, one for each part, in the order in which the parts are generated.
using Stacks = QList<std::shared_ptr<Stack>>;
