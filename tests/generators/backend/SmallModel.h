#pragma once

#include "support/ScriptedModel.h"

/// Answers like another scripted model, and counts as small. With `copiesSkeletons` it does that by itself.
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
