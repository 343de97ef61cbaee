#pragma once

#include "generators/mobile/repair/RepairPass.h"

#include <gtest/gtest.h>

struct RepairCase
{
    std::string before;
    std::string after = before; ///< right code stays
};

/// Each text becomes the one after it, which a second run leaves alone.
inline void expectRepairs(const QList<RepairPass>& passes, Syntax syntax, const RepairContext& context,
                          std::initializer_list<RepairCase> cases)
{
    for (const auto& [before, after] : cases) {
        for (const std::string& text : {before, after})
            EXPECT_EQ(runRepairPasses(passes, {QString::fromStdString(text), syntax}, context).toStdString(), after)
                << text;
    }
}
