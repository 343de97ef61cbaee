#pragma once

#include "updates/UpdateChecker.h"

#include <QWidget>

class BannerSlot;
class QButtonGroup;
class QScrollArea;
class QStackedWidget;

/// The settings: a sidebar with a row for each section, and the selected section's page.
class SettingsContentView : public QWidget
{
    Q_OBJECT

public:
    explicit SettingsContentView(UpdateChecker& updates = UpdateChecker::shared());

    /// Shows a page from the top. The index is its position in `settingsSections`.
    void selectSection(int index);

Q_SIGNALS:
    void quitRequested();
    void userGuideRequested();

protected:
    void showEvent(QShowEvent* event) override;

private:
    QWidget* newSidebar();
    QLayout* newGuideButtonRow();
    QWidget* newSectionList();
    QScrollArea* page(int index);
    /// Shows the release notes until a section is selected.
    void showReleaseNotesInline(const UpdateInfo& update);

    BannerSlot* m_banners;
    QButtonGroup* m_sectionButtons;
    QStackedWidget* m_pageStack;
    QList<QScrollArea*> m_pages; ///< each is created when it's first shown
    QWidget* m_releaseNotes = nullptr;
    int m_currentSection = 0;
};
