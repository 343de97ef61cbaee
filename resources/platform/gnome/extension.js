import Gio from 'gi://Gio';
import GLib from 'gi://GLib';
import Meta from 'gi://Meta';
import * as Main from 'resource:///org/gnome/shell/ui/main.js';
import {getPointerWatcher} from 'resource:///org/gnome/shell/ui/pointerWatcher.js';

const description = `<node><interface name="org.quorin.Windows">
  <method name="ask"/>
  <method name="activate"><arg type="s" direction="in"/></method>
  <method name="modifiers"><arg type="u" direction="out"/></method>
  <signal name="told"><arg type="s"/></signal>
  <signal name="pointed"><arg type="s"/></signal>
</interface></node>`;

const {NORMAL, DIALOG, MODAL_DIALOG, UTILITY} = Meta.WindowType;

/** Tells Quorin of the windows on the screen and of the pointer, and brings a window to the front. */
export default class {
    enable() {
        this.bus = Gio.DBusExportedObject.wrapJSObject(description, this);
        this.bus.export(Gio.DBus.session, '/org/quorin/Windows');
        const changed = () => this.tell();
        global.display.connectObject('notify::focus-window', changed, 'restacked', changed,
            'window-created', (display, window) => this.follow(window), this);
        global.workspace_manager.connectObject('active-workspace-changed', changed, this);
        global.stage.connectObject('notify::is-grabbed', changed, this);
        this.windows().forEach(window => this.follow(window));
        this.pointer = getPointerWatcher().addWatch(200, (...place) => this.emit('pointed', JSON.stringify(place)));
        this.tell();
    }

    disable() {
        this.pointer.remove();
        if (this.moving)
            GLib.Source.remove(this.moving);
        this.moving = null;
        for (const source of [global.display, global.workspace_manager, global.stage,
            ...global.display.list_all_windows()])
            source.disconnectObject(this);
        this.emit('told', '');
        this.bus.unexport();
    }

    follow(window) {
        const changed = () => this.tell();
        const moved = () => this.moving ??= GLib.timeout_add(GLib.PRIORITY_DEFAULT, 100, () => {
            this.moving = null;
            this.tell();
            return GLib.SOURCE_REMOVE;
        });
        window.connectObject('notify::title', changed, 'notify::minimized', changed, 'notify::above', changed,
            'position-changed', moved, 'size-changed', moved, this);
    }

    /** The topmost first. */
    windows() {
        const windows = global.display.list_all_windows().filter(
            window => [NORMAL, DIALOG, MODAL_DIALOG, UTILITY].includes(window.get_window_type()));
        return global.display.sort_windows_by_stacking(windows).reverse();
    }

    tell() {
        const workspace = global.workspace_manager.get_active_workspace();
        const windows = this.windows().map(window => {
            const {x, y, width, height} = window.get_frame_rect();
            return {
                id: `${window.get_id()}`,
                isX11: window.get_client_type() === Meta.WindowClientType.X11,
                x11: parseInt(window.get_description()) || 0, // "0x400004 (Letter)"
                className: window.get_wm_class(),
                title: window.get_title(),
                process: window.get_pid(),
                place: [x, y, width, height],
                isFront: window.has_focus(),
                isAbove: window.is_above(),
                isShown: !window.minimized && window.located_on_workspace(workspace),
            };
        });
        // A prompt for a password or the overview gets the keys, and still leaves a window its focus.
        const told = JSON.stringify({width: global.screen_width, isShellAsking: global.stage.is_grabbed, windows});
        if (told !== this.told)
            this.emit('told', told);
        this.told = told;
    }

    emit(signal, text) {
        this.bus.emit_signal(signal, new GLib.Variant('(s)', [text]));
    }

    ask() {
        this.told = null;
        this.tell();
    }

    /** Those that the user holds, as bits. */
    modifiers() {
        return global.get_pointer()[2];
    }

    activate(id) {
        Main.activateWindow(this.windows().find(window => `${window.get_id()}` === id));
    }
}
