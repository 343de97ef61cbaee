#pragma once

#include <QWidget>

class QScrollArea;
struct UserGuideSection;

/// The sidebar, the chosen section beside it, and under both the button for the documentation on the web.
class UserGuideContentView : public QWidget
{
public:
    UserGuideContentView();

private:
    QLayout* newFooter();
    void showSection(const UserGuideSection& section);

    QScrollArea* m_contentScrollView;
};
