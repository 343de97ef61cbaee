/*
 * Returns the host settings view itself as the page, without the usual column.
 */
#include "panel/host/LLMHostSettingsView.h"
#include "panel/pages/Pages.h"

QWidget* newLLMHostPage()
{
    return new LLMHostSettingsView;
}
