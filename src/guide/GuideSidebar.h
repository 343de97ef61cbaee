#pragma once

#include <QListWidget>

/// A row for each of the `userGuideSections`. The sidebar is as wide as the longest title. If that would leave too
/// little room for the text, long titles wrap.
class GuideSidebar : public QListWidget
{
public:
    GuideSidebar();
};
