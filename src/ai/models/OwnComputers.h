#pragma once

#include "config/AIProvider.h"

#include <QObject>
#include <QStringList>

class AIService;

/// Knows which models run on the user's own computers, and which in the cloud, to decide what may be sent to them.
/// Ollama alone doesn't mean local, because it also offers models that run in its own cloud.
class OwnComputers : public QObject
{
    Q_OBJECT

public:
    static OwnComputers& shared();

    /// Whether text for this model stays on this computer or another one that the user runs.
    static bool isOwnModel(AIProvider provider, const QString& model);
    static bool isOwnModel(const AIService& service);

    /// The first of these Ollama models that runs on the user's computers, for users who haven't chosen one. Empty if
    /// there is none.
    static QString firstModel(const QStringList& installed);

    /// Remembers what Ollama says about a model, because the name alone may not show that it runs in the cloud.
    /// `description` is the model's entry in Ollama's list or the answer to a question about this model.
    void noteDescription(const QString& model, const QJsonValue& description);

Q_SIGNALS:
    /// A model that seemed to run on this computer turned out not to.
    void changed();

private:
    QStringList m_cloudModels;
};
