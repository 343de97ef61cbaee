#pragma once

#include "generators/mobile/repair/RepairPass.h"

#include <gtest/gtest.h>

struct RepairCase
{
    std::string before;
    std::string after = before; ///< correct code stays the same
};

/// Expects these repairs, and also that a second run doesn't change the results.
inline void expectRepairs(const QList<RepairPass>& passes, Syntax syntax, const RepairContext& context,
                          std::initializer_list<RepairCase> cases)
{
    for (const auto& [before, after] : cases) {
        for (const std::string& text : {before, after})
            EXPECT_EQ(runRepairPasses(passes, {QString::fromStdString(text), syntax}, context).toStdString(), after)
                << text;
    }
}
