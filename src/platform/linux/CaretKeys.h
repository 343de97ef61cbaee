#pragma once

#include <QList>

/// The keys that may move the caret. GNOME's extension reads the same file.
struct CaretKeys
{
    using Symbols = QList<quint32>; ///< X11's

    static const CaretKeys& shared();

    Symbols toStart; ///< move the caret back. With Shift, they only select text before it
    Symbols toEnd;   ///< move it forward or elsewhere. F3 continues a search, and F6 leaves the text
    Symbols paging;  ///< with Ctrl, they switch to another tab

    // With Ctrl:
    Symbols searching; ///< search, replace, or select everything
    Symbols toField;   ///< move to another field if there is one, such as a browser's address bar
    Symbols staying;   ///< save, format, or zoom, and don't move the caret
    Symbols editing;   ///< edit the text, or move the caret within it

    Symbols toFieldWithAlt; ///< like `toField`. On web pages with messages, the arrows open the next conversation
};
