/*
 * Gives callers the shared tables that belong to a framework value.
 */
#pragma once

#include "generators/web/WebFamily.h"

const WebFamily& webFamily(WebFramework framework);
