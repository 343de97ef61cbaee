#pragma once

#include "codegen/GenerationRun.h"

/// One file that a model is asked for.
struct FileRequest
{
    std::shared_ptr<GenerationRun> run;
    std::shared_ptr<const Stack> stack;
    PlannedFile planned;
    std::shared_ptr<AIService> service; ///< the run's, or one that the user chose in its place
    QString before = {};                ///< what stands in the file now
    bool replacesFile = false;          ///< `before` is a whole file, not the gap of a skeleton
    bool mayShrink = false;             ///< since the user has ordered something else
    QString remark = {};                ///< what was wrong with the last reply, for the next prompt
    QString earlier = {};               ///< the screen that people use, where a further order changes one

    /// Models like to give only the lines that they changed, which may well pass the check. A script that may shrink
    /// keeps the line that names its interpreter, unless it changes its language.
    bool isStump(const QString& text) const;
    /// Tells the user. Of what a chosen model does only the outcome is told.
    void log(const QString& line) const;
};

struct FileReply
{
    QString text;
    bool isUsable = false; ///< as this file
    QString remark = {};   ///< why the model should be asked again
};

/// Sends the prompt, takes the code out of the reply, has it continued when it was cut off, and shows it to the stack.
Task<FileReply> requestFile(FileRequest file, QString prompt);
