#include "panel/banner/UpdateBanner.h"

#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "updates/UpdateAlerts.h"

#include <QProgressBar>

using namespace Qt::StringLiterals;

UpdateBanner::UpdateBanner(UpdateChecker& checker)
    : Banner(Symbol::download, qtTrId("update.available.title")), m_checker(checker),
      m_whatsNew(new Button(qtTrId("update.button.whatsNew"))), m_bar(new QProgressBar),
      m_percentage(new Label({}, Theme::Text::caption))
{
    auto* download = new Button(qtTrId("update.button.download"), Button::Kind::primary);
    auto* cancel = new Button(qtTrId("common.cancel"));
    m_bar->setTextVisible(false);
    m_bar->setFixedWidth(Theme::step * 40);
    m_percentage->setFixedWidth(Theme::step * 10);
    m_buttons = addRow({download, m_whatsNew});
    m_progress = addRow({m_bar, m_percentage, cancel});

    connect(download, &Button::clicked, &checker, &UpdateChecker::downloadUpdate);
    connect(cancel, &Button::clicked, &checker, &UpdateChecker::cancelDownload);
    connect(m_whatsNew, &Button::clicked, this, &UpdateBanner::releaseNotesRequested);
    connect(&checker, &UpdateChecker::changed, this, &UpdateBanner::showState);
    connect(&checker, &UpdateChecker::progressed, this, &UpdateBanner::showProgress);
    showState();
}

void UpdateBanner::showState()
{
    if (const std::optional<UpdateInfo>& update = m_checker.availableUpdate()) {
        setSubtitle(UpdateAlerts::versionLine(*update));
        m_whatsNew->setVisible(!update->resolvedReleaseNotes().isEmpty());
    }
    m_buttons->setVisible(!m_checker.isDownloading());
    m_progress->setVisible(m_checker.isDownloading());
    showProgress();
}

void UpdateBanner::showProgress()
{
    const int percent = int(m_checker.downloadProgress() * 100);
    m_bar->setValue(percent);
    m_percentage->setText(u"%1%"_s.arg(percent));
}
