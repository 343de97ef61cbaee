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

/// In the order of the sidebar.
std::span<const SettingsSection> settingsSections();

/// The section for choosing a language model.
int modelSection();
