/*
 * Returns a framework's tables by position from an array that is built on the first call.
 */
#include "generators/web/WebFamily.h"

#include "generators/web/angular/AngularFamily.h"
#include "generators/web/html/PlainHTMLFamily.h"
#include "generators/web/react/ReactFamily.h"
#include "generators/web/svelte/SvelteFamily.h"
#include "generators/web/vue/VueFamily.h"

const WebFamily& webFamily(WebFramework framework)
{
    // In the order of WebFramework.
    static const WebFamily families[] = {angularFamily(), plainHTMLFamily(), reactFamily(), svelteFamily(),
                                         vueFamily()};
    // The enumerator's value is the index: value 2 gives the React tables.
    return families[int(framework)];
}
