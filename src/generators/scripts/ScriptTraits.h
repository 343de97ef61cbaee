#pragma once

#include "codegen/request/GenerationOptions.h"

/// What distinguishes one script language from the others. Its words and prompts are in files named after it, below
/// resources/generators/scripts.
struct ScriptTraits
{
    ScriptLanguage language;
    QStringView logTag;
    QStringView extension;
    QStringView otherExtensions = {}; ///< also allowed for its files, separated by spaces
    QStringView comment;              ///< the beginning of a comment
    QStringView interpreter = {};     ///< in the README's command; empty for files that start without one
    QStringView firstLine = {};       ///< tells the system how to run the file; empty for compiled languages

    /// The commands that check and compile a file, without the file names that follow them. They run with the first of
    /// the `tools` that this computer has. A path into our resources is replaced by the text of that file. `compile` is
    /// empty for languages that aren't compiled.
    QStringView tools;
    QStringView check;
    QStringView compile = {};
    QStringView compiledExtension = {};
    QStringView neededTools = {}; ///< all required by the check; if empty, one of the `tools` is enough

    /// Regular expressions for a line that reports an error, and for the file that it names.
    QStringView errorLine;
    QStringView errorFile;
    bool canPassWithErrors = false;  ///< the tool's exit status can be 0 despite errors, so its output counts, too
    QStringView successMarker = {};  ///< what the tool says, in lowercase, if it has really checked the script
    QStringView codeRunByCheck = {}; ///< a regular expression for code that the tool would run during the check
};

const ScriptTraits& traitsOf(ScriptLanguage language);
