#pragma once

#include <QListWidget>

/// A row for each of the `userGuideSections`. It is as wide as the longest title, unless that would crowd the text
/// beside it: then titles take more lines.
class GuideSidebar : public QListWidget
{
public:
    GuideSidebar();
};
