/*
 * Looks up the tables of a web framework in an array that is built on the first call and then
 * shared.
 */
#include "generators/web/WebFamilies.h"

#include "generators/web/angular/AngularFamily.h"
#include "generators/web/html/PlainHTMLFamily.h"
#include "generators/web/react/ReactFamily.h"
#include "generators/web/svelte/SvelteFamily.h"
#include "generators/web/vue/VueFamily.h"

#include <algorithm>

const WebFamily& webFamily(WebFramework framework)
{
    static const WebFamily families[] = {angularFamily(), plainHTMLFamily(), reactFamily(), svelteFamily(),
                                         vueFamily()};
    // The search result is dereferenced directly, so a framework needs an entry above.
    return *std::ranges::find(families, framework, &WebFamily::framework);
}
