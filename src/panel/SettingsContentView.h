#pragma once

#include "updates/UpdateChecker.h"

#include <QWidget>

class BannerSlot;
class QButtonGroup;
class QScrollArea;
class QStackedWidget;

/// The settings: the sidebar with one line a section, and the chosen section's page beside it.
class SettingsContentView : public QWidget
{
    Q_OBJECT

public:
    explicit SettingsContentView(UpdateChecker& updates = UpdateChecker::shared());

    /// Shows the top of a page, by its place in `settingsSections`.
    void selectSection(int index);

Q_SIGNALS:
    void quitRequested();
    void userGuideRequested();

protected:
    void showEvent(QShowEvent* event) override;

private:
    QWidget* newSidebar();
    QLayout* newGuideCorner();
    QWidget* newSectionList();
    QScrollArea* page(int index);
    /// In place of the section's page, until a section is selected.
    void showReleaseNotesInline(const UpdateInfo& update);

    BannerSlot* m_banners;
    QButtonGroup* m_rows;
    QStackedWidget* m_shown;
    QList<QScrollArea*> m_pages; ///< made when they are first shown
    QWidget* m_releaseNotes = nullptr;
    int m_currentSection = 0;
};
