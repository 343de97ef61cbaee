// Brings a window to the front. Before this stands `wanted`, its `internalId`.

const windows = workspace.stackingOrder ?? workspace.clientList();
workspace["activeWindow" in workspace ? "activeWindow" : "activeClient"] = windows.find(
    window => window.internalId == wanted);
