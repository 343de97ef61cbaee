#pragma once

#include "ui/labels/Label.h"

/// A note below a privacy switch, for when Ollama runs on another computer: that computer then receives what only the
/// user's own models should get.
class OtherServerNote : public Label
{
public:
    OtherServerNote();

private:
    void showHost();
};
