#pragma once

#include "base/Task.h"
#include "config/AIProvider.h"
#include "ui/labels/StatusLabel.h"

class Button;
class Label;

/// Whether a provider has its API key, and the dialog in which the user gives it.
class APIKeyOptions : public QWidget
{
    Q_OBJECT

public:
    explicit APIKeyOptions(QWidget* parent = nullptr);

    void showProvider(AIProvider provider);

private:
    /// Says below the key whether it works.
    Task<> changeKey();
    Task<> refresh();
    void showState(StatusLabel::Status status, const QString& words, const QString& button,
                   const QString& explanation = {});

    AIProvider m_provider = {};
    StatusLabel* m_status;
    Button* m_button;
    Label* m_explanation;
    bool m_isLocked = false; ///< the keyring, so that nobody knows whether there is a key
};
