#pragma once

#include <memory>
#include <QtGlobal>

/// Gives a desktop interface its only instance. `Interface::forThisDesktop()` creates it on first use, unless another
/// one was installed before. It exists as long as the process.
template <typename Interface> class Service
{
public:
    static Interface& shared()
    {
        if (!s_instance)
            s_instance = Interface::forThisDesktop().release();
        return *s_instance;
    }

    static void install(std::unique_ptr<Interface> instance)
    {
        Q_ASSERT_X(!s_instance, "Service::install", "the service is already in use");
        s_instance = instance.release();
    }

private:
    static inline Interface* s_instance = nullptr;
};
