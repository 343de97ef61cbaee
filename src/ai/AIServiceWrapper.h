#pragma once

#include "ai/AIService.h"

#include <memory>

/// A decorator: `reply` adds to the wrapped service's `reply`, and questions about the model are forwarded.
class AIServiceWrapper : public AIService
{
public:
    explicit AIServiceWrapper(std::shared_ptr<AIService> service) : m_service(std::move(service)) {}

    const std::shared_ptr<AIService>& wrapped() const { return m_service; }

    Task<std::optional<AIServiceError>> checkConnection(std::stop_token stop) override
    {
        return m_service->checkConnection(std::move(stop));
    }
    AIProvider provider() const override { return m_service->provider(); }
    QString model() const override { return m_service->model(); }
    bool isSmallModel() const override { return m_service->isSmallModel(); }
    int maxOutputTokens() const override { return m_service->maxOutputTokens(); }

private:
    const std::shared_ptr<AIService> m_service;
};

/// Returns the backend inside any wrappers if it has this type, otherwise null.
template <typename Service> std::shared_ptr<Service> unwrap(std::shared_ptr<AIService> service)
{
    while (const auto wrapper = std::dynamic_pointer_cast<AIServiceWrapper>(service))
        service = wrapper->wrapped();
    return std::dynamic_pointer_cast<Service>(service);
}
