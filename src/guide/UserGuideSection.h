#pragma once

#include "guide/GuideBlock.h"
#include "ui/Symbol.h"

#include <span>

/// A row of the guide's sidebar, and the text behind it.
struct UserGuideSection
{
    const char* title; ///< the text's id
    Symbol icon;
    QStringView file; ///< in resources/guide, without ".txt"

    /// Its text, naming the keys that hold here.
    QList<GuideBlock> blocks() const;
};

/// In the order of the sidebar.
std::span<const UserGuideSection> userGuideSections();
