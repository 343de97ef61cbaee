#pragma once

#include "ai/judgment/JudgmentResult.h"
#include "ai/judgment/JudgmentReviewChoice.h"
#include "base/Task.h"

class QWidget;

namespace JudgmentReviewWindowController {
/// Shows what the judge objects to and lets the user decide; whoever closes the window rejects the answer. What happens
/// then is the caller's business.
Task<JudgmentReviewChoice> present(JudgmentResult result, QWidget* parent = nullptr, std::stop_token stop = {});
} // namespace JudgmentReviewWindowController
