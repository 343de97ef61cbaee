#pragma once

#include "ai/AIService.h"

#include <memory>

/// A decorator: it implements `reply` around that of the wrapped service, and forwards the questions about the model.
class AIServiceWrapper : public AIService
{
public:
    explicit AIServiceWrapper(std::shared_ptr<AIService> service) : m_service(std::move(service)) {}

    const std::shared_ptr<AIService>& wrapped() const { return m_service; }

    Task<std::optional<QString>> checkConnection(std::stop_token stop) override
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

/// The back-end of this type behind any wrappers; none when another one answers.
template <typename Service> std::shared_ptr<Service> unwrap(std::shared_ptr<AIService> service)
{
    while (const auto wrapper = std::dynamic_pointer_cast<AIServiceWrapper>(service))
        service = wrapper->wrapped();
    return std::dynamic_pointer_cast<Service>(service);
}
