#pragma once

#include "ai/AIService.h"

#include <memory>

/// The language model that the settings currently choose. Call `get()` in the expression that awaits the reply, because
/// a change of the settings replaces the model.
class CurrentAIService : public QObject
{
    Q_OBJECT

public:
    static CurrentAIService& shared();

    CurrentAIService();

    /// Never null: if no model can be used, returns an UnavailableAIService, which fails every request and says why.
    /// Returns a copy and not a reference, because the service has to live until the reply arrives.
    std::shared_ptr<AIService> get() const { return m_service; }
    bool isAvailable() const { return m_isAvailable; }

    /// Checks at startup that the model answers. If a vendor refuses the user's key or model, a fallback replaces it
    /// until a change of the settings makes it answer again. A model on this computer or the paired one is never
    /// replaced, so that nothing the user writes leaves their computers. Returns a message for the user if the model
    /// doesn't answer and isn't replaced.
    Task<std::optional<QString>> check();

    /// For users who try again: if the keyring is locked, asks them to unlock it, and waits for the model.
    Task<> unlock();

    /// Call this when the paired computer or its chosen model has changed.
    void followPairing();

Q_SIGNALS:
    void changed();
    void pairingChanged();
    /// The user wants to choose a model.
    void settingsRequested();

private:
    Task<> rebuild();
    Task<> rebuildAll();
    void setService(std::shared_ptr<AIService> service, bool isAvailable);

    std::shared_ptr<AIService> m_service;
    bool m_isAvailable = false;
    bool m_isLocked = false;                      ///< no model is available, because the keyring is locked
    std::optional<AIProvider> m_refusingProvider; ///< the chosen provider, if a fallback replaces it
    int m_startedRebuilds = 0;
    int m_lastFinishedRebuild = 0;
};
