#pragma once

#include "ui/Symbol.h"

#include <span>

/// A row in the sidebar, and the page it opens.
struct SettingsSection
{
    const char* title; ///< the ID of the title's text
    Symbol icon;
    QWidget* (*newPage)();
};

/// All sections, in the order of the sidebar.
std::span<const SettingsSection> settingsSections();

/// The position of the AI Provider section, where users choose a language model.
int modelSectionIndex();
