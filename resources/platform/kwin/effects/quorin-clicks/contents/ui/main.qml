import QtQuick 2.15
import org.kde.kwin 3.0 as KWin

// KWin keeps using this version of the file until the next login, even if Quorin installs a newer one.
KWin.SceneEffect {
    id: clicks

    property bool isDown: false
    property point pressedAt
    property double pressed: 0
    property string pressedWindow

    function tell(method, value) {
        quorin.method = method;
        quorin.arguments = [value];
        quorin.call();
    }

    // `quorin-buttons` triggers this when a button is pressed, and again when it's released.
    onConfigurationChanged: {
        const place = KWin.Workspace.cursorPos;
        isDown = !isDown;
        if (isDown) {
            const [window] = KWin.Workspace.windowAt(place);
            pressedAt = place;
            pressed = Date.now();
            pressedWindow = window && isInside(place, window.clientGeometry) ? `${window.internalId}` : "";
            tell("press", pressedWindow);
        } else {
            // If the pointer has moved over text, it has selected some, and the program reports that itself. Elsewhere, it
            // has dragged a scroll bar or the window.
            const tremor = 3;
            const [x, y] = [Math.abs(place.x - pressedAt.x), Math.abs(place.y - pressedAt.y)];
            tell("release", x + y > tremor);
            // It may also have been an unsteady click on a tab or a conversation, and not on a scroll bar.
            if (x + y > tremor && y <= Math.max(10, x))
                tell("slip", pressedWindow);
        }
    }

    function isInside(place, {x, y, width, height}) {
        return place.x >= x && place.x < x + width && place.y >= y && place.y < y + height;
    }

    readonly property var quorin: KWin.DBusCall {
        service: "com.quorin.Quorin"
        path: "/org/quorin/Windows"
        dbusInterface: "org.quorin.Windows"
    }

    // A menu that opens below its title or button. One that opens at the pointer belongs to the text there.
    readonly property var menus: Connections {
        target: KWin.Workspace
        function onWindowAdded(window) {
            const {x, width} = window.frameGeometry;
            const isAtPointer = [x, x + width].some(side => Math.abs(side - clicks.pressedAt.x) < 2);
            if (window.popupWindow && !isAtPointer && Date.now() - clicks.pressed < 500)
                clicks.tell("release", true);
        }
    }
}
