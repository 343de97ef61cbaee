#pragma once

#include <QWidget>

class ScrollView;
struct UserGuideSection;

/// The sidebar, the chosen section beside it, and under both the button for the documentation on the web.
class UserGuideContentView : public QWidget
{
public:
    UserGuideContentView();

private:
    QLayout* newFooter();
    void showSection(const UserGuideSection& section);

    ScrollView* m_contentScrollView;
};
