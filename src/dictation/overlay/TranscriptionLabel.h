#pragma once

#include "ui/labels/Label.h"

/// What was heard. Of a text that is too long for its place the newest lines show.
class TranscriptionLabel : public Label
{
    Q_OBJECT

public:
    TranscriptionLabel();

protected:
    void paintEvent(QPaintEvent* event) override;
};
