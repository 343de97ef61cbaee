#pragma once

#include <QWidget>

class PairedHostView;

/// The options for using another computer as the provider: a button to pair one, or the details of the paired computer.
class RemoteHostProviderPanel : public QWidget
{
    Q_OBJECT

public:
    RemoteHostProviderPanel();

protected:
    void showEvent(QShowEvent* event) override;

private:
    void showState();

    QWidget* m_lockedView;
    QWidget* m_emptyView;
    PairedHostView* m_pairedView;
};
