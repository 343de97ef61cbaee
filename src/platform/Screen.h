#pragma once

/// Whether windows can be shown. To be asked before QApplication is made, which aborts without a screen.
bool hasScreen();
