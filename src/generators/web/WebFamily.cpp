#include "generators/web/WebFamily.h"

#include "generators/web/react/ReactFamily.h"

#include <algorithm>

const WebFamily* webFamily(WebFramework framework)
{
    static const WebFamily families[] = {
        reactFamily(),
    };
    const auto* family = std::ranges::find(families, framework, &WebFamily::framework);
    return family == std::end(families) ? nullptr : family;
}
