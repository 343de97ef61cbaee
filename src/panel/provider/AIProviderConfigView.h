#pragma once

#include "config/Setting.h"

#include <QWidget>

class APIKeyOptions;
class Label;
class OllamaOptions;
class QComboBox;
class ModelAlternatives;

/// Lets the user choose a provider of language models, and set up what it needs.
class AIProviderConfigView : public QWidget
{
    Q_OBJECT

public:
    /// Where the choice is stored. The API keys are the same for all choices.
    struct Storage
    {
        Setting<int>& provider;
        Setting<QString>& ollamaModel;
        /// Saves the model and announces the change.
        void (*chooseOllamaModel)(const QString& model);
        bool canBeRemote; ///< whether another computer with Quorin may run the model

        /// The settings for the model that answers the user.
        static Storage primary();
        /// The settings for the model that judges the answers.
        static Storage judge();
    };

    explicit AIProviderConfigView(Storage storage, QWidget* parent = nullptr);

    /// Whether Ollama is running and has the chosen model. It's only checked while Ollama is the chosen provider.
    bool isOllamaReady() const;

Q_SIGNALS:
    void ollamaChanged();

private:
    void reloadProviders();
    void updateProviderUI();

    const Storage m_storage;
    QComboBox* m_providerBox;
    Label* m_forbiddenNote;
    ModelAlternatives* m_alternatives;
    OllamaOptions* m_ollamaOptions;
    APIKeyOptions* m_apiKeyOptions;
    QWidget* m_remoteOptions;
};
