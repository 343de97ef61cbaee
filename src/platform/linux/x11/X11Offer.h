#pragma once

#include "platform/Pasteboard.h"

#include <QMimeData>
#include <xcb/xcb.h>

/// What Quorin offers to other programs. It knows whether a program has read it.
class X11Offer : public QMimeData
{
    Q_OBJECT

public:
    struct Paste
    {
        xcb_window_t target = XCB_NONE; ///< the window that should paste it
        bool isBrowser = false;
        int readCount = 0; ///< how often the window's program has read the offer
        std::chrono::steady_clock::time_point lastRead;
        int lastRequest = 0; ///< its number, because Qt reads the data several times for one request
        /// Also true for applications that are based on Chromium, which may read the offer differently.
        bool isFromChromium = false;
        bool isDoubtful = false; ///< the program may not insert the text, for example because it has opened a dialog

        bool wasReadByTarget() const { return readCount > 0; }
        /// In a browser, Chromium reads the offer once when the keys are pressed, and again if the paste is
        /// accepted.
        bool isUncertain() const { return isDoubtful || (isBrowser && isFromChromium && readCount == 1); }
    };

    /// `paste` exists longer than the offer, which Qt destroys when something else is copied.
    X11Offer(const Pasteboard::Contents& contents, std::shared_ptr<Paste> paste);

    /// When a program last asked for the formats of an offer that is more than plain text.
    static std::chrono::steady_clock::time_point lastListed() { return s_lastListed; }

    /// Whether the request may have come from the program with this window, and not from a clipboard manager.
    static bool mayBeFrom(xcb_window_t window, xcb_window_t requestor);

    QStringList formats() const override;

Q_SIGNALS:
    /// A program is reading the offer.
    void requested(quint32 requestor, bool isFromChromium) const;

protected:
    QVariant retrieveData(const QString& format, QMetaType type) const override;

private:
    static inline std::chrono::steady_clock::time_point s_lastListed;

    const std::shared_ptr<Paste> m_paste;
    mutable int m_lastRequest = 0;
};
