#pragma once

#include "codegen/stack/Stack.h"

class AIService;

/// Runs jobs for the command line. There's no user to ask, so anything that needs a decision stays as it is.
namespace HeadlessCodeGenerator {
using StackTable = std::function<Stacks(std::shared_ptr<const ProjectDesign>)>;

/// Generates the project of a job file in its own folder below `outputFolder`, prints the run's log, and saves the
/// result there. Returns true if everything was generated and the final check passed. Throws an Error if the file
/// doesn't name a folder to write to, or if another run is still changing that folder.
Task<bool> run(QByteArray job, QString outputFolder, std::shared_ptr<AIService> service, StackTable stacksFor,
               std::stop_token stop = {});
} // namespace HeadlessCodeGenerator
