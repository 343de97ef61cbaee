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
    using Choose = void (*)(const QString& model);
    OllamaOptions(Setting<QString>& model, Choose choose, QWidget* parent = nullptr);
    ~OllamaOptions() override { m_hidden.request_stop(); }

    /// Whether the server answered the last check and has the chosen model.
    bool isReady() const;

Q_SIGNALS:
    void modelsChanged();

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    Task<> refreshOllamaStatus(std::stop_token hidden);
    void showModels(const QStringList& models);
    void showFailure(const QString& reason);
    void fill(const QStringList& models, const QString& placeholder);
    void select();

    Setting<QString>& m_model;
    const Choose m_choose;
    QComboBox* m_models;
    StatusLabel* m_status;
    Label* m_explanation;
    Label* m_command;
    Button* m_setupGuide;
    std::stop_source m_hidden;
};
