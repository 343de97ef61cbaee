#pragma once

#include "codegen/CodeGenerationServiceDelegate.h"
#include "codegen/GenerationStats.h"
#include "codegen/Stack.h"

/// A folder of the project and the stack that it is made with. A project with a backend and a frontend has two.
/// All paths are relative to the folder.
struct ProjectPart
{
    std::shared_ptr<Stack> stack;
    QString folder;
    QStringList plannedFiles = {};
    QStringList writtenFiles = {}; ///< by this run; others in the folder are not its business
    bool isCheckable = true;       ///< this machine has the tools
};

/// Everything that one run needs and has made so far.
struct GenerationRun
{
    CodeGenerationRequest request; ///< its `problemSolving` grows into detailed requirements
    std::shared_ptr<AIService> service;
    std::shared_ptr<CodeGenerationServiceDelegate> delegate;
    std::stop_token stop;
    QList<ProjectPart> parts = {};
    GenerationStats stats = {};
    bool ownsFolder = false; ///< else whatever stands in the way is kept under another name
};

/// The model's reply as it came; the prompt goes out alone, without an instruction around it. A CodeGenerationError of
/// the kind `stopped` means that the user doesn't want it sent.
Task<AIReply> askModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt);
