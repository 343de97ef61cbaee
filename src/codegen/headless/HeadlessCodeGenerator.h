#pragma once

#include "codegen/stack/Stack.h"

class AIService;

/// Runs jobs for the command line: nobody is asked, and what can't be decided is kept as it is.
namespace HeadlessCodeGenerator {
using StackTable = std::function<Stacks(std::shared_ptr<const ProjectDesign>)>;

/// Makes the project of a job file in its folder below `outputFolder`, prints what the run tells, and writes there what
/// came of it. True when everything was generated and the final check passed. Throws an Error when the file names no
/// folder to write to.
Task<bool> run(QByteArray job, QString outputFolder, std::shared_ptr<AIService> service, StackTable stacksFor,
               std::stop_token stop = {});
} // namespace HeadlessCodeGenerator
