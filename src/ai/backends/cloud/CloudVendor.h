#pragma once

#include "ai/backends/AnswerTime.h"
#include "ai/backends/cloud/CloudDialect.h"

/// The endpoints, API dialect and timeouts of a vendor of cloud models.
struct CloudVendor
{
    AIProvider provider;
    const CloudDialect* dialect;
    QString address;
    QString questionPath; ///< "%1" stands for the model
    /// A free endpoint: the model's description where there is one.
    QString checkPath;
    bool checkNeedsKey = true; ///< so its answer tells that the key is valid
    /// The tool that searches the web. A text that is only to be formatted gets none, or there would be citations in
    /// it.
    QString searchTool = {};

    AnswerTime answerLimit = {};
    std::chrono::milliseconds checkLimit = 15s;
};

/// One of the vendors that `cloudService` knows.
const CloudVendor& cloudVendor(AIProvider provider);
