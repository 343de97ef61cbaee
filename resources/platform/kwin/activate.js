// Activates a window. Quorin defines `wanted` above this line. It's the window's `internalId`.

const windows = workspace.stackingOrder ?? workspace.clientList();
workspace["activeWindow" in workspace ? "activeWindow" : "activeClient"] = windows.find(
    window => window.internalId == wanted);
