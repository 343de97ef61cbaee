#pragma once

#include "base/Task.h"
#include "config/Setting.h"

#include <QWidget>

class Button;
class Label;
class QComboBox;
class StatusLabel;

/// Ollama's installed models and its status. While it's visible, it keeps checking, so that users who install Ollama or
/// a model see at once that it worked.
class OllamaOptions : public QWidget
{
    Q_OBJECT

public:
    using ChooseModel = void (*)(const QString& model);
    OllamaOptions(Setting<QString>& model, ChooseModel chooseModel, QWidget* parent = nullptr);
    ~OllamaOptions() override { m_polling.request_stop(); }

    /// Whether the server answered the last check and has the chosen model.
    bool isReady() const;

Q_SIGNALS:
    void modelsChanged();

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    Task<> refreshOllamaStatus(std::stop_token stop);
    void showModels(const QStringList& models);
    void showFailure(const QString& reason);
    void fillModelBox(const QStringList& models, const QString& placeholder);
    void selectChosenModel();

    Setting<QString>& m_model;
    const ChooseModel m_chooseModel;
    QComboBox* m_modelBox;
    StatusLabel* m_status;
    Label* m_explanation;
    Label* m_pullCommand;
    Button* m_setupGuide;
    std::stop_source m_polling;
};
