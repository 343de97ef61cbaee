#pragma once

#include "base/Task.h"
#include "remote/PairedHost.h"

#include <QWidget>

class Button;
class IconButton;
class Label;
class QComboBox;
class Spinner;

/// The paired computer: its address, its models to choose from, a connection test, and a button to unpair it.
class PairedHostView : public QWidget
{
public:
    PairedHostView();
    ~PairedHostView() override;

    /// Hidden if there's no host.
    void setHost(const std::optional<PairedHost>& host);

protected:
    void showEvent(QShowEvent* event) override;

private:
    enum class TestStatus { idle, running, success, failed };

    QWidget* newHeader();
    QWidget* newModelRow();
    QLayout* newTestRow();

    void reloadModels();
    Task<> loadModels(std::stop_token stop);
    void showModels(const QStringList& models);
    Task<> chooseModel(QString model);
    Task<> runTest(std::stop_token stop);
    void showTest(TestStatus status, const QString& problem = {});
    Task<> unpair();

    PairedHost m_host;
    Label* m_nameLabel;
    Label* m_addressLabel;
    QComboBox* m_modelBox;
    Spinner* m_loadingSpinner;
    IconButton* m_refreshButton;
    Label* m_modelError;
    Button* m_testButton;
    Spinner* m_testSpinner;
    QWidget* m_testPassedIcon;
    Label* m_testError;
    // A stop is requested when the result is no longer wanted.
    std::stop_source m_listStop;
    std::stop_source m_testStop;
};
