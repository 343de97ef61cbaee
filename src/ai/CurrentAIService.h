#pragma once

#include "ai/AIService.h"

#include <memory>

/// The language model that the settings choose at this moment. Ask for it in the expression that awaits the reply: any
/// change of the settings replaces it.
class CurrentAIService : public QObject
{
    Q_OBJECT

public:
    static CurrentAIService& shared();

    CurrentAIService();

    /// Never null: while no model can be used, this is an UnavailableAIService, which fails every request with the
    /// reason. A copy and no reference, since it has to live until the reply.
    std::shared_ptr<AIService> get() const { return m_service; }
    bool isAvailable() const { return m_isAvailable; }

    /// Makes sure at the start that the model answers. A cloud model that doesn't is replaced by a fallback until it
    /// answers after a change of the settings; a model on this or the paired machine never is, so that its texts stay
    /// with the user. Returns what the user has to know when nothing answers.
    Task<std::optional<QString>> check();

    /// For a user who tries again: where the keyring is in the way, asks them to unlock it, and waits for the model.
    Task<> unlock();

    /// To be called when the pairing with another machine, or its model, has changed.
    void followPairing();

Q_SIGNALS:
    void changed();
    void pairingChanged();
    /// The user wants to choose a model.
    void settingsWanted();

private:
    Task<> rebuild();
    Task<> rebuildWholly();
    void replace(std::shared_ptr<AIService> service, bool isAvailable);

    std::shared_ptr<AIService> m_service;
    bool m_isAvailable = false;
    bool m_isLocked = false;            ///< unavailable because the keyring is locked
    std::optional<AIProvider> m_silent; ///< the chosen one, while another stands in because it didn't answer
    int m_rebuilds = 0;
    int m_finishedRebuild = 0;
};
