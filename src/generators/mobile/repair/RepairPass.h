#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"
#include "generators/mobile/repair/ScannedCode.h"

/// What a pass may know besides the text. The names of models, fields, and screens are those of the design.
struct RepairContext
{
    const ProjectDesign& design;
    const PlannedFile& file;
};

/// Corrects one mistake that models make. Correct code must stay as it is, and running the pass again
/// must not change anything.
struct RepairPass
{
    QString event; ///< what the system log says if the pass changed something
    std::function<QString(const ScannedCode&, const RepairContext&)> apply;

    /// Replaces this text wherever it's code.
    static RepairPass literal(const QString& event, const QString& text, const QString& replacement);
    /// Replaces whatever `ScannedCode::matches` finds. "$1" to "$9" stand for the groups, and
    /// "(?i)" and "(?m)" set options.
    static RepairPass pattern(const QString& event, const QString& pattern, const QString& replacement);

    /// This pass, but only for some files.
    RepairPass onlyIf(std::function<bool(const ScannedCode&, const RepairContext&)> condition) const;
};

/// Runs these passes in order, and returns the text. If a pass leaves the brackets less balanced than
/// before, it's undone and logged.
QString runRepairPasses(const QList<RepairPass>& passes, ScannedCode code, const RepairContext& context);
