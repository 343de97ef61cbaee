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

protected:
    QVariant retrieveData(const QString& format, QMetaType type) const override;

private:
    const std::shared_ptr<Paste> m_paste;
};
