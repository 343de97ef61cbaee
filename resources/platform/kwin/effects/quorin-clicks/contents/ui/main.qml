import QtQuick 2.15
import org.kde.kwin 3.0 as KWin

// KWin keeps using this version of the file until the next login, even if Quorin installs a newer one.
KWin.SceneEffect {
    property bool isDown: false
    property point pressedAt

    function tell(method, ...values) {
        quorin.method = method;
        quorin.arguments = values;
        quorin.call();
    }

    // `quorin-buttons` triggers this when a button is pressed, and again when it's released.
    onConfigurationChanged: {
        const place = KWin.Workspace.cursorPos;
        isDown = !isDown;
        if (!isDown)
            return tell("release", Math.hypot(place.x - pressedAt.x, place.y - pressedAt.y) >= 4);
        const [top] = KWin.Workspace.windowAt(place);
        const {x, y, width, height} = top?.clientGeometry ?? {};
        // A click on the title bar doesn't move the cursor.
        const isOnFrame = place.x < x || place.y < y || place.x >= x + width || place.y >= y + height;
        const clicked = isOnFrame ? undefined : top;
        let window = clicked;
        while (window?.popupWindow && window.transientFor) // a menu
            window = window.transientFor;
        pressedAt = place;
        // A notification may belong to any program. Panels and the desktop only belong to Plasma.
        const isNotification = clicked?.notification || clicked?.criticalNotification;
        tell("press", `${window?.internalId}`, `${isNotification ? 0 : clicked?.pid ?? -1}`);
    }

    readonly property var quorin: KWin.DBusCall {
        service: "com.quorin.Quorin"
        path: "/org/quorin/Windows"
        dbusInterface: "org.quorin.Windows"
    }
}
