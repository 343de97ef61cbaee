#pragma once

#include "ui/Symbol.h"

#include <span>

/// A line of the sidebar and the page that it opens.
struct SettingsSection
{
    const char* title; ///< the text's id
    Symbol icon;
    QWidget* (*newPage)();
};

/// In the order of the sidebar.
std::span<const SettingsSection> settingsSections();

/// Where a language model is chosen.
int modelSection();
