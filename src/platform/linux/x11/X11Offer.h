#pragma once

#include "platform/Pasteboard.h"

#include <QMimeData>
#include <xcb/xcb.h>

/// What Quorin offers to other programs. It knows whether a program has taken it.
class X11Offer : public QMimeData
{
    Q_OBJECT

public:
    struct Paste
    {
        xcb_window_t target = XCB_NONE; ///< the window that is to paste it
        bool isBrowser = false;
        int reads = 0; ///< by its program
        std::chrono::steady_clock::time_point lastRead;
        int lastRequest = 0;
        bool isByChromium = false; ///< or an application made of it, which may read it in other ways

        bool isDone() const { return reads > 0; }
        /// As a browser, Chromium reads it when the keys are pressed, and again for the field or page that takes it.
        bool isInDoubt() const { return isBrowser && isByChromium && reads == 1; }
    };

    /// `paste` outlives the offer, which Qt destroys when something else is copied.
    X11Offer(const Pasteboard::Contents& contents, std::shared_ptr<Paste> paste);

    /// When a program last asked for the formats of one that is not just a text.
    static std::chrono::steady_clock::time_point lastListed() { return s_lastListed; }

    /// Whether the program with the window may have asked, and not a clipboard manager.
    static bool mayBeOf(xcb_window_t window, xcb_window_t requestor);

    QStringList formats() const override;

Q_SIGNALS:
    /// Some program reads it.
    void requested(quint32 requestor, bool isByChromium) const;

protected:
    QVariant retrieveData(const QString& format, QMetaType type) const override;

private:
    static inline std::chrono::steady_clock::time_point s_lastListed;

    const std::shared_ptr<Paste> m_paste;
    mutable int m_lastRequest = 0;
};
