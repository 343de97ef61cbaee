#pragma once

#include "platform/Pasteboard.h"

#include <QMimeData>
#include <xcb/xcb.h>

/// What Quorin offers to other programs. It knows whether a program has taken it.
class X11Offer : public QMimeData
{
public:
    struct Paste
    {
        xcb_window_t target = XCB_NONE; ///< the window that is to paste it
        bool isDone = false;
    };

    /// `paste` outlives the offer, which Qt destroys when something else is copied.
    X11Offer(const Pasteboard::Contents& contents, std::shared_ptr<Paste> paste);

    /// When a program last asked for the formats of one that is not just a text.
    static std::chrono::steady_clock::time_point lastListed() { return s_lastListed; }

    QStringList formats() const override;

protected:
    QVariant retrieveData(const QString& format, QMetaType type) const override;

private:
    static inline std::chrono::steady_clock::time_point s_lastListed;

    const std::shared_ptr<Paste> m_paste;
};
