#pragma once

#include "base/OneAtATime.h"

#include <QStringList>

/// What a name can be based on.
struct ScreenshotContent
{
    QString text;       ///< empty if there's too little text to tell what the picture is about
    QStringList labels; ///< up to three, most confident first

    bool isEmpty() const { return text.isEmpty() && labels.isEmpty(); }
};

/// Reads one picture at a time, because each one keeps several cores busy, and each core needs memory for text
/// recognition.
class ScreenshotOCRService
{
public:
    static ScreenshotOCRService& shared();

    /// Never fails: problems are logged, and the result may be empty.
    Task<ScreenshotContent> read(QString path, std::stop_token stop = {});

private:
    OneAtATime m_turns;
};
