#pragma once

#include "updates/UpdateSource.h"

#include <QWidget>

class ScrollView;
struct UserGuideSection;

/// The sidebar and the selected section. If there's documentation on the web, a button below opens it.
class UserGuideContentView : public QWidget
{
public:
    explicit UserGuideContentView(const UpdateSource& publisher);

private:
    QLayout* newFooter(const QString& site);
    void showSection(const UserGuideSection& section);

    ScrollView* m_contentScrollView;
};
