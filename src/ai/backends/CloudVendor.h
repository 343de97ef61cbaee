#pragma once

#include "ai/backends/CloudDialect.h"

/// Where a vendor of cloud models is found, and how it wants to be asked.
struct CloudVendor
{
    AIProvider provider;
    const CloudDialect* dialect;
    QString address;
    QString questionPath; ///< "%1" stands for the model
    /// Of something that only a valid key may read, and that costs nothing: the model's own page where there is one.
    QString checkPath;
    /// The field that keeps the vendor from searching the web, which would put source marks into a text that is only to
    /// be formatted.
    QString searchSwitch = {};

    std::chrono::milliseconds longTaskLimit = 300s; ///< for code and raw prompts
    std::chrono::milliseconds taskLimit = 120s;
    std::chrono::milliseconds checkLimit = 15s;
};

/// One of the vendors that `cloudService` knows.
const CloudVendor& cloudVendor(AIProvider provider);
