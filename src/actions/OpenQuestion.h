#pragma once

#include "actions/ActionRequest.h"
#include "base/Error.h"

/// A request lacks something that only the user knows. The message asks them for it.
class OpenQuestion : public Error
{
public:
    explicit OpenQuestion(const QString& question, std::optional<ActionRequest> list = {})
        : Error(question), m_list(std::move(list))
    {
    }

    /// Shows a list in which the user can find the answer.
    const std::optional<ActionRequest>& list() const { return m_list; }

private:
    std::optional<ActionRequest> m_list;
};
