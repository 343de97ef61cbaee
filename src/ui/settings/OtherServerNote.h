#pragma once

#include "ui/labels/Label.h"

/// Stands below a switch for privacy. Visible while Ollama runs on another machine, which then reads what only the
/// user's own models get.
class OtherServerNote : public Label
{
    Q_OBJECT

public:
    OtherServerNote();

private:
    void follow();
};
