#pragma once

#include "codegen/request/GenerationOptions.h"

/// What sets one script language apart, besides its words and its prompts, which are files named after it below
/// resources/generators/scripts.
struct ScriptTraits
{
    ScriptLanguage language;
    QStringView logTag;
    QStringView extension;
    QStringView otherExtensions = {}; ///< that its files may have, parted by blanks
    QStringView comment;              ///< what begins one
    QStringView firstLine = {};       ///< by which the system knows how to run it; empty for what is compiled

    /// The commands that check a file and compile it, without the names at their end. The first of the tools that this
    /// machine has runs them. A path into our resources stands for the text of that file. What is never compiled has no
    /// `compile`.
    QStringView tools;
    QStringView check;
    QStringView compile = {};
    QStringView compiledExtension = {};
    QStringView neededTools = {}; ///< by the check, all of them; without any, one of the tools

    /// Regular expressions for a line that tells of an error, and for the file that it names.
    QStringView errorLine;
    QStringView errorFile;
    bool errorsMayPass = false;  ///< the tool succeeds for all that, as with a warning
    QStringView proof = {};      ///< what the tool says, in small letters, when it has really checked
    QStringView runByCheck = {}; ///< a regular expression for code that the tool would run while it checks
};

const ScriptTraits& traitsOf(ScriptLanguage language);
