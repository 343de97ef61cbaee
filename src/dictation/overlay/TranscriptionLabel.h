#pragma once

#include "ui/labels/Label.h"

/// The text that was heard. If it's too long, only the latest lines are visible.
class TranscriptionLabel : public Label
{
public:
    TranscriptionLabel();

protected:
    void paintEvent(QPaintEvent* event) override;
};
