#pragma once

#include "clipboard/ClipboardContentType.h"

#include <optional>
#include <QWidget>

class ClipboardResults;
class QCheckBox;
class SegmentedControl;

/// Chooses which type of entry is listed, and whether a model ranks the results.
class ClipboardFilterRow : public QWidget
{
    Q_OBJECT

public:
    explicit ClipboardFilterRow(ClipboardResults& results, QWidget* parent = nullptr);

    /// Empty if all types are shown.
    std::optional<ClipboardContentType> type() const;
    bool isAISearchEnabled() const;
    void reset();

Q_SIGNALS:
    /// Not sent when AI search is turned off, because the order then stays as it is.
    void changed();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    SegmentedControl* const m_typeControl;
    QCheckBox* const m_aiSearchBox;
};
