#pragma once

#include "remote/PairedHostDiscovery.h"

#include <QWidget>

class Label;
class QVBoxLayout;

/// Lists the computers on this network, and searches while the list is visible. Clicking one looks up its address.
class DiscoveredMacList : public QWidget
{
    Q_OBJECT

public:
    DiscoveredMacList();
    ~DiscoveredMacList() override;

Q_SIGNALS:
    void resolved(const ServiceAddress& address);

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    Task<> browse(std::stop_token stop);
    Task<> selectDiscoveredMac(QString id);
    void showHosts();
    enum class Failure { search, address };
    void showError(Failure failure, const QString& message);

    QVBoxLayout* m_rows;
    QWidget* m_searchIndicator;
    Label* m_errorLabel;
    Failure m_shownFailure = {};
    QList<DiscoveredPairedMac> m_hosts;
    std::optional<QString> m_resolvingMacID;
    std::stop_source m_browseStop;
};
