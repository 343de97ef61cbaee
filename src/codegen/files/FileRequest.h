#pragma once

#include "codegen/GenerationRun.h"

/// A request to the model for one file.
struct FileRequest
{
    std::shared_ptr<GenerationRun> run;
    std::shared_ptr<const Stack> stack;
    PlannedFile planned;
    std::shared_ptr<AIService> service; ///< the run's model, or another one that the user chose
    QString replacedText = {};          ///< the text that the reply will replace
    bool replacesFile = false;          ///< `replacedText` is a whole file, not a gap in a skeleton
    bool mayShrink = false;             ///< the user has asked for a change, which may remove code
    QString remark = {};                ///< what was wrong with the last reply, for the next prompt
    QString earlierScreen = {};         ///< the existing screen, if a later request changes it

    /// Whether the text is only a part of the file. Models like to return just the lines they changed, and such a
    /// fragment may pass the check. A script that may shrink still has to keep its `#!` line, unless its language
    /// changes.
    bool isFragment(const QString& text) const;
    /// The fields that the earlier screen showed and this one doesn't, so people can no longer see what they've
    /// entered.
    QList<FieldDefinition> lostFields(const QString& screen) const;
    /// Writes to the user's log, unless the user chose another model. In that case, only the outcome is logged.
    void log(const QString& line) const;
};

struct FileReply
{
    QString text;
    bool isUsable = false; ///< the reply can be written to the file
    QString remark = {};   ///< why the model should be asked again
};

/// Sends the prompt, extracts the code from the reply, has it completed if it was cut off, and lets the stack check it.
Task<FileReply> requestFile(FileRequest file, QString prompt);
