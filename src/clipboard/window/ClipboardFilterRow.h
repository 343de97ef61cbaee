#pragma once

#include "clipboard/ClipboardContentType.h"

#include <optional>
#include <QWidget>

class ClipboardResults;
class QCheckBox;
class SegmentedControl;

/// Which kind of entries is listed, and whether a model ranks them.
class ClipboardFilterRow : public QWidget
{
    Q_OBJECT

public:
    explicit ClipboardFilterRow(ClipboardResults& results, QWidget* parent = nullptr);

    /// Nothing for all kinds.
    std::optional<ClipboardContentType> type() const;
    bool isAISearchEnabled() const;
    void reset();

Q_SIGNALS:
    /// Not when AI search is switched off: the rows then stay as they are.
    void changed();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    SegmentedControl* const m_types;
    QCheckBox* const m_aiSearch;
};
