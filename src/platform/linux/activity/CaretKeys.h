#pragma once

#include <QList>

/// The keys that may move the caret. GNOME's extension reads the same file.
struct CaretKeys
{
    using Symbols = QList<quint32>; ///< X11's

    static const CaretKeys& shared();

    Symbols toStart; ///< move the caret back. With Shift, they only select text before it
    Symbols toEnd;   ///< move it forward. F3 continues a search
    Symbols leaving; ///< may lead to another field or page

    // With Ctrl:
    Symbols searching; ///< search, replace, or select everything
    Symbols staying;   ///< save, format, or zoom, and change neither the text nor the caret
    Symbols writing;   ///< copy, paste, delete, or undo
};
