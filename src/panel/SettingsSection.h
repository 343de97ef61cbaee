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

/// On which the settings open: the first, or where a language model is chosen while there is none.
int openingSection();
