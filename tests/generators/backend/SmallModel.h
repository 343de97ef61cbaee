#pragma once

#include "support/ScriptedModel.h"

/// Answers like another scripted model, but counts as small. If `copiesSkeletons` is true, it answers requests to
/// complete a skeleton by repeating it.
struct SmallModel : ScriptedModel
{
    SmallModel(const ScriptedModel& other, bool copiesSkeletons)
        : ScriptedModel([this, answer = other.answer, copiesSkeletons] {
              const QString skeleton = prompts.last().section(QStringLiteral("OUTPUT THIS EXACT STRUCTURE:"), 1);
              return copiesSkeletons && !skeleton.isEmpty() ? AIReply{skeleton} : answer();
          })
    {
    }

    bool isSmallModel() const override { return true; }
};
