#pragma once

#include <QWidget>

class PairedHostView;

/// The options of the provider that is another machine: the way to a pairing, or the paired machine.
class RemoteHostProviderPanel : public QWidget
{
    Q_OBJECT

public:
    RemoteHostProviderPanel();

protected:
    void showEvent(QShowEvent* event) override;

private:
    void showState();

    QWidget* m_locked;
    QWidget* m_empty;
    PairedHostView* m_paired;
};
