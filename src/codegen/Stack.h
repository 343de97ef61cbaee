#pragma once

#include "base/Task.h"
#include "codegen/BuildResult.h"
#include "codegen/CodeGenerationRequest.h"

#include <QStringList>

/// Which developer tools a stack finds on this machine.
struct ToolCheck
{
    QString name;              ///< of the stack or, when something is missing, of that
    QString missingToCreate;   ///< what is needed before anything can be made, and how to get it; ends the run
    QString missingToValidate; ///< what is needed to check the result; the project is made all the same
};

/// What the finished project still needed.
struct StackFinish
{
    QStringList addedFiles = {}; ///< relative to the folder, such as a compiled program
    QString missingProgram = {}; ///< that the result can't run without: "Node.js"
    QString warning = {};        ///< tells the user how to get it
};

/// All that is particular to one kind of project. A run knows no stack: it asks these questions in its order, and a
/// stack answers those that matter to it. Paths are relative to the project's folder.
class Stack
{
public:
    virtual ~Stack() = default;

    /// Whether it makes such projects.
    virtual bool serves(const CodeGenerationRequest& request) const = 0;
    /// As people and prompts call it: "Bash Script".
    virtual QString name(const CodeGenerationRequest& request) const = 0;
    /// What the user chose, for the log: "Bash".
    virtual QString configuration(const CodeGenerationRequest& request) const = 0;

    virtual Task<ToolCheck> checkTools(CodeGenerationRequest request, std::stop_token stop) = 0;
    /// Makes what the stack's own generator makes, and returns the folder of the project.
    virtual Task<QString> scaffold(QString folder, CodeGenerationRequest request, std::stop_token stop);

    /// The files to write, in their order.
    virtual QStringList filePlan(const CodeGenerationRequest& request) const = 0;
    /// What a model is told about one file.
    virtual QString filePrompt(const QString& path, const CodeGenerationRequest& request) const = 0;
    /// The shortest prompt that still gives the file, for a model that the other one confused.
    virtual QString minimalPrompt(const QString& path, const CodeGenerationRequest& request) const = 0;
    virtual QString readmePrompt(const QStringList& files, const CodeGenerationRequest& request) const = 0;
    /// Asks for detailed requirements behind what the user only hinted at.
    virtual QString requirementsPrompt(const CodeGenerationRequest& request) const = 0;
    /// Asks for the rest of a file that was cut off; empty takes the general prompt.
    virtual QString continuationPrompt(const QString& path, const QString& end, const CodeGenerationRequest& r) const;
    /// Asks for a file without this error; empty takes the general prompt.
    virtual QString fixPrompt(const QString& path, const QString& text, const QString& errors,
                              const CodeGenerationRequest& request) const;

    /// Texts that mark a line of a reply as code.
    virtual QStringList codePatterns(const CodeGenerationRequest& request) const;
    /// Whether a cleaned reply is this file, and no refusal or explanation. `before` stood there until now.
    virtual bool isValidReply(const QString& reply, const QString& path, const QString& before) const;

    /// Installs what the project depends on.
    virtual Task<BuildResult> install(QString folder, CodeGenerationRequest request, std::stop_token stop);
    virtual Task<BuildResult> check(QString folder, CodeGenerationRequest request, std::stop_token stop) = 0;
    /// The file that an error line is about; empty when it names none.
    virtual QString fileOfError(const QString& error, const CodeGenerationRequest& request) const;

    /// The files that `finish` adds. What stands in their way is kept first.
    virtual QStringList compiledFiles(const CodeGenerationRequest& request) const;
    /// Makes the written files ready for use: compiles them, marks them executable.
    virtual Task<StackFinish> finish(QString folder, QStringList writtenFiles, CodeGenerationRequest request,
                                     std::stop_token stop);
};
