#pragma once

#include "ai/backends/AnswerTimeLimit.h"
#include "ai/backends/cloud/CloudDialect.h"

/// The endpoints, API dialect, and timeouts of a vendor of cloud models.
struct CloudVendor
{
    AIProvider provider;
    const CloudDialect* dialect;
    QString address;
    QString questionPath; ///< "%1" is replaced with the model
    /// An endpoint that doesn't cost anything. If possible, this is the description of the model.
    QString checkPath;
    bool checkRequiresKey = true; ///< only a valid key gets an answer, so an answer proves the key
    /// The tool for searching the web. It's only used to answer the user, because other texts would contain citations.
    QString searchTool = {};

    AnswerTimeLimit answerLimit = {};
    std::chrono::milliseconds checkLimit = 15s;
    std::chrono::milliseconds firstRetryPause = 1s; ///< for a busy vendor that doesn't say how long to wait
};

/// Returns one of the vendors that `cloudService` supports.
const CloudVendor& cloudVendor(AIProvider provider);
