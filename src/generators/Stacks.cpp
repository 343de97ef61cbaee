#include "generators/Stacks.h"

#include "generators/backend/go/GoStack.h"
#include "generators/backend/java/JavaStack.h"
#include "generators/backend/node/NodeJSStack.h"
#include "generators/backend/python/PythonStack.h"
#include "generators/mobile/flutter/FlutterStack.h"
#include "generators/mobile/kotlin/KotlinStack.h"
#include "generators/mobile/reactnative/ReactNativeStack.h"
#include "generators/mobile/swiftui/SwiftUIStack.h"
#include "generators/scripts/ScriptStack.h"
#include "generators/web/WebAppCoordinator.h"

namespace {
template <typename Kind> std::shared_ptr<Stack> make(std::shared_ptr<const ProjectDesign> design)
{
    return std::make_shared<Kind>(std::move(design));
}

template <BackendFramework framework> bool wantsBackend(const CodeGenerationRequest& request)
{
    return (request.appType == AppType::backendOnly || request.appType == AppType::fullStack) &&
           request.backendFramework == framework;
}

template <MobileFramework framework> bool wantsMobileApp(const CodeGenerationRequest& request)
{
    return request.appType == AppType::mobileApp && request.mobileFramework == framework;
}

bool wantsFrontend(const CodeGenerationRequest& request)
{
    return request.appType == AppType::webApp || request.appType == AppType::fullStack;
}

/// A request gets one part for each row that serves it, in this order, so backends have to come before frontends.
constexpr struct
{
    bool (*serves)(const CodeGenerationRequest&);
    std::shared_ptr<Stack> (*make)(std::shared_ptr<const ProjectDesign>);
} rows[] = {
    {[](const CodeGenerationRequest& request) { return request.appType == AppType::script; }, make<ScriptStack>},
    {wantsMobileApp<MobileFramework::flutter>, make<FlutterStack>},
    {wantsMobileApp<MobileFramework::kotlin>, make<KotlinStack>},
    {wantsMobileApp<MobileFramework::reactNative>, make<ReactNativeStack>},
    {wantsMobileApp<MobileFramework::swiftUI>, make<SwiftUIStack>},
    {wantsBackend<BackendFramework::nodeJS>, make<NodeJSStack>},
    {wantsBackend<BackendFramework::python>, make<PythonStack>},
    {wantsBackend<BackendFramework::go>, make<GoStack>},
    {wantsBackend<BackendFramework::java>, make<JavaStack>},
    {wantsFrontend, make<WebAppCoordinator>},
};
} // namespace

Stacks stacksFor(std::shared_ptr<const ProjectDesign> design)
{
    Stacks stacks;
    for (const auto& row : rows) {
        if (row.serves(design->request))
            stacks << row.make(design);
    }
    return stacks;
}
