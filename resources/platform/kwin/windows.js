// Reports windows and the pointer to Quorin. It defines `quorin` above this line, which is its name on the bus.

const tellQuorin = (method, ...data) =>
    callDBus(quorin, "/org/quorin/Windows", "org.quorin.Windows", method, ...data.map(each => JSON.stringify(each)));

// Plasma 5 uses different names for many of these.
const active = () => workspace.activeWindow ?? workspace.activeClient;
const windows = () =>
    workspace.stackingOrder ?? workspace.clientList().sort((one, other) => one.stackingOrder - other.stackingOrder);
const isHere = window =>
    window.onAllDesktops || ("desktop" in window ? [window.desktop] : window.desktops).includes(workspace.currentDesktop);

let told = "";

function tell() {
    const shown = windows().filter(window => window.managed && !window.dock && !window.desktopWindow);
    const all = shown.reverse().map(window => {
        const {x, y, width, height} = window.frameGeometry;
        return {
            id: `${window.internalId}`,
            isX11: /X(11|wayland)Window/.test(window),
            className: `${window.resourceClass}`,
            title: window.caption,
            process: window.pid,
            place: [x, y, width, height].map(Math.round),
            isFront: window == active(),
            isLauncher: !!window.appletPopup || window.resourceClass == "krunner",
            blocks: window.modal && window.transientFor ? `${window.transientFor.internalId}` : "",
            isAbove: window.keepAbove,
            isShown: !window.minimized && isHere(window),
        };
    });
    const isLocked = (active() ?? {}).resourceClass == "kwin_wayland"; // the lock screen belongs to KWin
    const news = {width: workspace.virtualScreenSize.width, isShellAsking: isLocked, windows: all};
    if (JSON.stringify(news) != told)
        tellQuorin("tell", news);
    told = JSON.stringify(news);
}

function newTimer(milliseconds, done) {
    const timer = new QTimer();
    timer.interval = milliseconds;
    timer.singleShot = true;
    timer.timeout.connect(done);
    return timer;
}

const moving = newTimer(100, tell);
const moved = () => moving.active || moving.start();

const opened = {};

function follow(window) {
    opened[window.internalId] = Date.now();
    for (const change of ["captionChanged", "minimizedChanged", "keepAboveChanged"])
        window[change].connect(tell);
    for (const change of ["frameGeometryChanged", "stackingOrderChanged"])
        window[change].connect(moved);
}

windows().forEach(follow);
(workspace.windowAdded ?? workspace.clientAdded).connect(follow);
for (const change of ["Activated", "Added", "Removed"])
    (workspace[`window${change}`] ?? workspace[`client${change}`]).connect(tell);
(workspace.windowRemoved ?? workspace.clientRemoved).connect(window => {
    tellQuorin("close", Date.now() - opened[window.internalId]);
    delete opened[window.internalId];
});
workspace.currentDesktopChanged.connect(tell);

// The pointer may move a thousand times per second, so its position is only reported every 200 ms.
let pointed = 0;
let toldPointed = 0;
const pause = newTimer(200, () => pointed > toldPointed && point());

function point() {
    toldPointed = Date.now();
    tellQuorin("point", [workspace.cursorPos.x, workspace.cursorPos.y, toldPointed - pointed]);
    pause.start();
}

workspace.cursorPosChanged.connect(() => {
    pointed = Date.now();
    pause.active || point();
});
tell();
