#pragma once

#include "ai/models/ModelChoices.h"

#include <QWidget>

class QComboBox;

/// Offers the providers that can be used now. For Ollama, it also offers the installed models.
///
/// While the picker is visible, an unavailable provider or Ollama model is replaced with the first available one, but a
/// model on the user's own computers is never replaced with one in the cloud.
class LLMPickerView : public QWidget
{
    Q_OBJECT

public:
    /// Creates a picker that starts with this model and doesn't save anything.
    explicit LLMPickerView(ModelChoice choice);
    /// Shows the model that all of Quorin uses. `savePick` saves a new choice.
    static LLMPickerView* followingSettings();
    /// Like `followingSettings`, but saves each choice at once.
    static LLMPickerView* boundToSettings();

    ModelChoice selected() const { return m_choice; }
    void select(const ModelChoice& choice);
    /// Whether the user has picked a different model from the one that all of Quorin uses.
    bool changesSettings() const;
    /// If the user has picked a model, all of Quorin uses it from now on.
    void savePick();
    /// Whether the picker shows which models are available. False while it's hidden or still finding out.
    bool isReady() const { return m_isReady; }

Q_SIGNALS:
    /// The user has picked another model.
    void selectionChanged(const ModelChoice& choice);
    /// The picker has become ready or busy, or has replaced a model that isn't available.
    void stateChanged();

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    void reload();
    Task<> load();
    void showProviders(const QList<AIProvider>& providers);
    void showModels(const QStringList& models);
    void showPlaceholder(const QString& text);
    void pick(const ModelChoice& choice);
    void setReady(bool isReady);

    ModelChoice m_choice;
    bool m_hasUnsavedPick = false;
    QComboBox* const m_providerBox;
    QWidget* const m_modelRow;
    QComboBox* const m_modelBox;
    int m_requestNumber = 0; ///< of the latest request; answers to earlier ones are ignored
    bool m_isReady = false;
};
