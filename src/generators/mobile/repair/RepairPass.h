#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"
#include "generators/mobile/repair/ScannedCode.h"

/// What a pass may know besides the text. Names of models, fields and screens mean those of the design.
struct RepairContext
{
    const ProjectDesign& design;
    const PlannedFile& file;
};

/// One correction of a mistake that models make: a row of a stack's chain. It must leave right code right, and change
/// nothing the second time.
struct RepairPass
{
    QString event; ///< what the system log says when it has changed a text
    std::function<QString(const ScannedCode&, const RepairContext&)> apply;

    /// Replaces this text wherever it is code.
    static RepairPass literal(const QString& event, const QString& text, const QString& replacement);
    /// Replaces what `ScannedCode::matches`. "$1" to "$9" stand for the groups; "(?i)" and "(?m)" set options.
    static RepairPass pattern(const QString& event, const QString& pattern, const QString& replacement);

    /// This pass for only some files.
    RepairPass onlyIf(std::function<bool(const ScannedCode&, const RepairContext&)> condition) const;
};

/// The text after these passes, in their order. One that leaves the brackets worse balanced is undone and logged.
QString runRepairPasses(const QList<RepairPass>& passes, ScannedCode code, const RepairContext& context);
