#pragma once

#include "updates/UpdateSource.h"

#include <QWidget>

class ScrollView;
struct UserGuideSection;

/// The sidebar, the chosen section beside it, and under both the button for the documentation on the web, if that
/// exists.
class UserGuideContentView : public QWidget
{
public:
    explicit UserGuideContentView(const UpdateSource& publisher);

private:
    QLayout* newFooter(const QString& site);
    void showSection(const UserGuideSection& section);

    ScrollView* m_contentScrollView;
};
