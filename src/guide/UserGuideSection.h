#pragma once

#include "guide/GuideBlock.h"
#include "ui/Symbol.h"

#include <span>

/// A row in the guide's sidebar, and the text it opens.
struct UserGuideSection
{
    const char* title; ///< the translation ID
    Symbol icon;
    QStringView file; ///< in resources/guide, without ".txt"

    /// The text, with the user's own keys filled in.
    QList<GuideBlock> blocks() const;
};

/// All sections, in the order of the sidebar.
std::span<const UserGuideSection> userGuideSections();
