#include "generators/web/WebFamily.h"

#include "generators/web/react/ReactFamily.h"
#include "generators/web/vue/VueFamily.h"

#include <algorithm>

const WebFamily* webFamily(WebFramework framework)
{
    static const WebFamily families[] = {
        reactFamily(),
        vueFamily(),
    };
    const auto* family = std::ranges::find(families, framework, &WebFamily::framework);
    return family == std::end(families) ? nullptr : family;
}
