#pragma once

#include "base/Task.h"
#include "config/AIProvider.h"
#include "ui/labels/StatusLabel.h"

class Button;
class Label;

/// Shows whether a provider has its API key, and lets the user enter one.
class APIKeyOptions : public QWidget
{
public:
    explicit APIKeyOptions(QWidget* parent = nullptr);

    void showProvider(AIProvider provider);

private:
    /// Asks for a key, tries it, and shows below whether it works.
    Task<> changeKey();
    Task<> refresh();
    void showState(StatusLabel::Status status, const QString& text, const QString& button,
                   const QString& explanation = {});

    AIProvider m_provider = {};
    StatusLabel* m_status;
    Button* m_button;
    Label* m_explanation;
    bool m_isLocked = false; ///< whether the keyring is locked, so that it's unknown whether there's a key
};
