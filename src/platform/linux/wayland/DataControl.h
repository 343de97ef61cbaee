#pragma once

#include "platform/linux/SharedCopy.h"
#include "platform/linux/wayland/WaylandConnection.h"
#include "platform/Pasteboard.h"

/// What programs have copied or selected, from the protocol that compositors offer to clipboard managers. It lists the
/// formats without reading anything. That matters because LibreOffice Writer reports a selection only once, at its
/// first letter, and then gives every program the text that the first one has read.
class DataControl : public QObject
{
    Q_OBJECT

public:
    static DataControl& shared();

    /// See `SharedCopy::read`.
    Task<std::optional<SharedCopy::Formats>> read(const char* selection, SharedCopy::Choice choose);
    /// Whether the clipboard manager has filled in an older copy because the clipboard was empty.
    bool isCopyFilledIn() const { return isFilledIn(m_copyOffer); }
    /// Labels a copy so that the clipboard manager doesn't turn it into the primary selection, too. GTK programs would
    /// then deselect the user's text.
    Pasteboard::Contents besideSelection(Pasteboard::Contents contents) const;

Q_SIGNALS:
    /// Something was copied. Not emitted for what was in the clipboard when Quorin started. `isFirst` means that the
    /// clipboard has been empty since then, except for what was filled in.
    void copied(bool isFirst);
    /// The user has selected something.
    void selected();
    /// The clipboard manager has replaced the selection with a copy. The program with the selection may still show it.
    void replaced();

private:
    DataControl();
    void startListening();
    void handle(quint32 object, quint16 event, const QByteArray& arguments);
    void forget(quint32 offer);
    bool isFilledIn(quint32 offer) const;
    /// Whether this selection is only the last copy, which the clipboard manager also offers as the selection.
    bool isCopy(quint32 offer) const;

    WaylandConnection m_compositor;
    quint32 m_device = 0;
    quint32 m_listingSync = 0; ///< the `sync` object that answers when all existing offers have been reported
    bool m_isListed = false;
    bool m_isUnused = false;               ///< the next copy is the first one
    QHash<quint32, QStringList> m_formats; ///< by offer
    std::chrono::steady_clock::time_point m_lastCopyTime;
    quint32 m_copyOffer = 0;      ///< the offer of what was last copied, or 0
    quint32 m_selectionOffer = 0; ///< the offer of what the user has selected, or 0
};
