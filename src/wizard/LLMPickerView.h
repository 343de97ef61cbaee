#pragma once

#include "ai/models/ModelChoices.h"

#include <QWidget>

class QComboBox;

/// Offers the providers that can be used now and, for Ollama, its installed models.
///
/// A choice that isn't on offer gives way to the first that is, never to a model in a cloud, and only while the picker
/// is in sight.
class LLMPickerView : public QWidget
{
    Q_OBJECT

public:
    /// It stores nothing.
    explicit LLMPickerView(ModelChoice choice);
    /// One that shows the choice of the whole program, and changes it with `storePick`.
    static LLMPickerView* followingSettings();
    /// One that stores each pick at once.
    static LLMPickerView* boundToSettings();

    ModelChoice selected() const { return m_choice; }
    void select(const ModelChoice& choice);
    /// Whether the user has picked another model than the whole program uses.
    bool changesSettings() const;
    /// What the user has picked, if anything, becomes the choice of the whole program.
    void storePick();
    /// False while it is out of sight, or finds out what is on offer.
    bool isReady() const { return m_isReady; }

Q_SIGNALS:
    /// By the user.
    void selectionChanged(const ModelChoice& choice);
    /// It has become ready or busy, or a choice has given way to another.
    void shownChanged();

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    void reload();
    Task<> load();
    void showProviders(const QList<AIProvider>& providers);
    void showModels(const QStringList& models);
    void showInPlaceOfModels(const QString& text);
    void pick(const ModelChoice& choice);
    void setReady(bool isReady);

    ModelChoice m_choice;
    bool m_isPicked = false; ///< by the user, and not stored yet
    QComboBox* const m_providers;
    QWidget* const m_modelRow;
    QComboBox* const m_models;
    int m_loads = 0; ///< only the answers to the latest are shown
    bool m_isReady = false;
};
