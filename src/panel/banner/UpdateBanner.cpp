#include "panel/banner/UpdateBanner.h"

#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "updates/UpdateAlerts.h"

#include <QProgressBar>

using namespace Qt::StringLiterals;

UpdateBanner::UpdateBanner(UpdateChecker& checker)
    : Banner(Symbol::download, qtTrId("update.available.title")), m_checker(checker),
      m_whatsNewButton(new Button(qtTrId("update.button.whatsNew"))), m_progressBar(new QProgressBar),
      m_percentage(new Label({}, Theme::Text::caption))
{
    auto* download = new Button(qtTrId("update.button.download"), Button::Kind::primary);
    auto* cancel = new Button(qtTrId("common.cancel"));
    m_progressBar->setTextVisible(false);
    m_progressBar->setFixedWidth(Theme::step * 40);
    m_percentage->setFixedWidth(Theme::step * 10);
    m_buttonRow = addRow({download, m_whatsNewButton});
    m_progressRow = addRow({m_progressBar, m_percentage, cancel});

    connect(download, &Button::clicked, &checker, &UpdateChecker::downloadUpdate);
    connect(cancel, &Button::clicked, &checker, &UpdateChecker::cancelDownload);
    connect(m_whatsNewButton, &Button::clicked, this, &UpdateBanner::releaseNotesRequested);
    connect(&checker, &UpdateChecker::progressChanged, this, &UpdateBanner::showProgress);
}

void UpdateBanner::refresh()
{
    const bool isInstalled = m_checker.isUpdateInstalled();
    setTitle(isInstalled ? qtTrId("update.installed.title") : qtTrId("update.available.title"));
    if (const std::optional<UpdateInfo>& update = m_checker.availableUpdate()) {
        setSubtitle(isInstalled ? qtTrId("update.installed.message") : UpdateAlerts::versionLine(*update));
        m_whatsNewButton->setVisible(!update->resolvedReleaseNotes().isEmpty());
    }
    m_buttonRow->setVisible(!m_checker.isDownloading() && !isInstalled);
    m_progressRow->setVisible(m_checker.isDownloading());
    showProgress();
}

void UpdateBanner::showProgress()
{
    const int percent = int(m_checker.downloadProgress() * 100);
    m_progressBar->setValue(percent);
    m_percentage->setText(u"%1%"_s.arg(percent));
}
