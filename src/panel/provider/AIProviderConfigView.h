#pragma once

#include "config/Setting.h"

#include <QWidget>

class APIKeyOptions;
class Label;
class OllamaOptions;
class QComboBox;
class WaysToAModel;

/// Lets the user choose a provider of language models and set up what it needs.
class AIProviderConfigView : public QWidget
{
    Q_OBJECT

public:
    /// Which choice it is about. The API keys are the same for all.
    struct Storage
    {
        Setting<int>& provider;
        Setting<QString>& ollamaModel;
        /// Stores the model and announces it.
        void (*chooseOllamaModel)(const QString& model);
        bool canBeRemote;

        /// The model that answers.
        static Storage primary();
        /// The one that judges its answers.
        static Storage judge();
    };

    explicit AIProviderConfigView(Storage storage, QWidget* parent = nullptr);

    /// Whether Ollama answers and has the chosen model. It is only asked while it is chosen.
    bool isOllamaReady() const;

Q_SIGNALS:
    void ollamaChanged();

private:
    void reloadProviders();
    void updateProviderUI();

    const Storage m_storage;
    QComboBox* m_providers;
    Label* m_forbidden;
    WaysToAModel* m_waysToAModel;
    OllamaOptions* m_ollama;
    APIKeyOptions* m_apiKey;
    QWidget* m_remote;
};
