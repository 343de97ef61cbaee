#pragma once

#include "base/OneAtATime.h"

#include <QStringList>

/// What a name can be made from.
struct ScreenshotContent
{
    QString text;       ///< empty unless there is enough of it to tell what the picture is about
    QStringList labels; ///< three at most, the most confident first

    bool isEmpty() const { return text.isEmpty() && labels.isEmpty(); }
};

/// Reads pictures, one at a time: each takes several cores and the memory of as many recognisers.
class ScreenshotOCRService
{
public:
    static ScreenshotOCRService& shared();

    /// Never fails: what can't be read or recognised is logged and left empty.
    Task<ScreenshotContent> read(QString path, std::stop_token stop = {});

private:
    OneAtATime m_turns;
};
