#pragma once

#include "ui/labels/Label.h"

/// A note below a privacy switch. It's only visible if Ollama runs on another computer. In that case, that computer
/// receives what is only meant for the user's own models.
class OtherServerNote : public Label
{
    Q_OBJECT

public:
    OtherServerNote();

private:
    void follow();
};
