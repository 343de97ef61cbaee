import Clutter from 'gi://Clutter';
import Gio from 'gi://Gio';
import GLib from 'gi://GLib';
import Meta from 'gi://Meta';
import * as Main from 'resource:///org/gnome/shell/ui/main.js';

const path = '/org/quorin/Windows';
const description = `<node><interface name="org.quorin.Windows">
  <method name="activate"><arg type="s" direction="in"/></method>
</interface></node>`;

const {NORMAL, DIALOG, MODAL_DIALOG, UTILITY} = Meta.WindowType;

const {SHIFT_MASK, CONTROL_MASK, MOD1_MASK, MOD4_MASK} = Clutter.ModifierType;
const modifiers = SHIFT_MASK | CONTROL_MASK | MOD1_MASK | MOD4_MASK;

/** Quorin reads the same table for X11, and explains it in CaretKeys.h. */
const keys = Object.fromEntries(Object.entries(readTable('keys.json')).map(
    ([group, names]) => [group, names.map(name => Clutter[`KEY_${name}`])]));

function readTable(file) {
    const [, text] = Gio.File.new_for_uri(import.meta.url).get_parent().get_child(file).load_contents(null);
    return JSON.parse(new TextDecoder().decode(text));
}

/** With Shift or Caps Lock, a key for a letter has another symbol. */
const inLowerCase = symbol => symbol >= Clutter.KEY_A && symbol <= Clutter.KEY_Z ? symbol + 32 : symbol;

const reported = new Set();

/** Other versions of the shell may lack something that's used here. Everything else should still work then. */
function attempt(part) {
    try {
        return part();
    } catch (error) {
        if (!reported.has(error.message))
            console.error(error, 'This version of GNOME lacks something that Quorin uses');
        reported.add(error.message);
        return undefined;
    }
}

const nameOf = window => `${window?.get_id() ?? ''}`;

/** Programs ignore this key. */
const keyWithoutMeaning = Clutter.KEY_Launch9;

/** Whether the user presses this key for a window. Modifiers and the shell's own shortcuts don't count. */
function isForWindow(key) {
    const symbol = key.get_key_symbol();
    const isModifier = (symbol >= Clutter.KEY_Shift_L && symbol <= Clutter.KEY_Hyper_R) ||
        [Clutter.KEY_ISO_Level3_Shift, Clutter.KEY_Mode_switch, keyWithoutMeaning].includes(symbol);
    const isRepeated = key.get_flags() & Clutter.EventFlags.FLAG_REPEATED; // even a shortcut's key, after Ctrl is up
    const action = global.display.get_keybinding_action(key.get_key_code(), key.get_state());
    return !isModifier && !isRepeated && !global.stage.is_grabbed && action === Meta.KeyBindingAction.NONE;
}

/** What a character does to a text. The first that matches counts. */
const kinds = {
    write: /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmer}\p{sc=Myanmar}]/u, // need no spaces
    writeLetter: /[\p{L}\p{N}\p{M}]/u,
    writeComma: /,/u,
    writeWord: /[.;:!?…)\]}%]/u,
    writeQuote: /["“”„«»*_`]/u,
    writeSpace: / /u,
};

/** What the key does to a text. Quorin only learns this, and never which key it was. */
function purposeOf(key) {
    const symbol = inLowerCase(key.get_key_symbol());
    const [isShift, isControl, isAlt] = [SHIFT_MASK, CONTROL_MASK, MOD1_MASK].map(mask => key.get_state() & mask);
    const isOneOf = group => keys[group].includes(symbol);
    if (!isAlt && (isControl ? symbol === Clutter.KEY_v : isShift && symbol === Clutter.KEY_Insert))
        return 'paste';
    if (!isAlt && isControl) {
        if (isOneOf('staying') || [Clutter.KEY_c, Clutter.KEY_Insert].includes(symbol))
            return 'stay';
        if (symbol === Clutter.KEY_z && !isShift)
            return 'undo';
        if (isOneOf('writing'))
            return 'write';
    }
    const isArrow = isOneOf('toStart') || isOneOf('toEnd');
    if (isArrow ? isShift : isControl && isOneOf('searching'))
        return 'select';
    if (isOneOf('toStart'))
        return 'moveToStart';
    if ([Clutter.KEY_End, Clutter.KEY_KP_End].includes(symbol))
        return 'moveToEnd';
    if (isArrow || isAlt || isControl || isOneOf('leaving'))
        return 'move';
    const character = String.fromCodePoint(Clutter.keysym_to_unicode(symbol));
    return Object.keys(kinds).find(kind => kinds[kind].test(character)) ?? 'write';
}

/** Whether a button was released in another place than it was pressed. */
const isApart = ([x, y] = [], [endX, endY]) => Math.hypot(endX - x, endY - y) >= 4;

/** Reports windows, the pointer, and when a key or a button is pressed, but only to Quorin. Also activates a window when
 * Quorin asks for it. */
export default class {
    enable() {
        this.bus = Gio.DBusExportedObject.wrapJSObject(description, this);
        this.bus.export(Gio.DBus.session, path);
        this.name = Gio.DBus.session.watch_name('com.quorin.Quorin', Gio.BusNameWatcherFlags.NONE,
            (bus, name, owner) => this.begin(owner), () => this.end());
    }

    disable() {
        this.end();
        Gio.DBus.session.unwatch_name(this.name);
        this.bus.unexport();
    }

    begin(quorin) {
        this.end();
        this.quorin = quorin;
        const changed = () => this.tell();
        attempt(() => global.display.connectObject('notify::focus-window', changed, 'restacked', changed,
            'window-created', (display, window) => this.follow(window), this));
        attempt(() => global.workspace_manager.connectObject('active-workspace-changed', changed, this));
        attempt(() => global.stage.connectObject('notify::is-grabbed', changed, this));
        attempt(() => Main.messageTray.connectObject('notify::visible', changed, this));
        attempt(() => global.display.connectObject('accelerator-activated',
            () => (this.shortcut = Clutter.get_current_event().get_key_code()), this));
        this.windows().forEach(window => this.follow(window));
        attempt(() => this.watch());
        this.tell();
    }

    end() {
        if (!this.quorin)
            return;
        attempt(() => global.backend.get_core_idle_monitor().remove_watch(this.watching));
        for (const source of [this.moving, this.pointing].filter(Boolean))
            GLib.Source.remove(source);
        for (const source of [global.display, global.workspace_manager, global.stage, Main.messageTray,
            ...global.display.list_all_windows()])
            attempt(() => source.disconnectObject(this));
        this.send('tell', '(s)', '');
        this.quorin = this.moving = this.pointing = this.place = this.told = this.held = null;
    }

    follow(window) {
        const changed = () => this.tell();
        const moved = () => this.moving ??= GLib.timeout_add(GLib.PRIORITY_DEFAULT, 100, () => {
            this.moving = null;
            this.tell();
            return GLib.SOURCE_REMOVE;
        });
        attempt(() => window.connectObject('notify::title', changed, 'notify::minimized', changed, 'notify::above', changed,
            'position-changed', moved, 'size-changed', moved, this));
    }

    /** Topmost first. */
    windows() {
        const windows = global.display.list_all_windows().filter(
            window => [NORMAL, DIALOG, MODAL_DIALOG, UTILITY].includes(window.get_window_type()));
        return global.display.sort_windows_by_stacking(windows).reverse();
    }

    tell() {
        const windows = this.windows().map(window => {
            const {x, y, width, height} = window.get_frame_rect();
            return {
                id: `${window.get_id()}`,
                isX11: attempt(() => window.get_client_type() === Meta.WindowClientType.X11),
                x11: attempt(() => parseInt(window.get_description())) || 0, // "0x400004 (Letter)"
                className: window.get_wm_class(),
                title: window.get_title(),
                process: window.get_pid(),
                place: [x, y, width, height],
                isFront: window.has_focus(),
                isAbove: attempt(() => window.is_above()),
                isShown: !window.minimized && window.located_on_workspace(global.workspace_manager.get_active_workspace()),
            };
        });
        // While a password prompt or the overview receives the keys, a window still has the focus.
        const told = JSON.stringify({width: global.screen_width, isShellAsking: global.stage.is_grabbed,
            showsNotification: Main.messageTray.visible, windows});
        if (told !== this.told)
            this.send('tell', '(s)', told);
        this.told = told;
    }

    /** Calls `note` for every keyboard and mouse event. */
    watch() {
        this.watching = global.backend.get_core_idle_monitor().add_user_active_watch(() => {
            this.watch();
            this.point();
            this.note(Clutter.get_current_event());
        });
    }

    /** The pointer may move a thousand times per second, so its position is only reported every 200 ms. */
    point() {
        this.pointing ??= GLib.timeout_add(GLib.PRIORITY_DEFAULT, 200, () => {
            this.pointing = null;
            const place = JSON.stringify(global.get_pointer().slice(0, 2));
            if (place !== this.place)
                this.send('point', '(s)', place);
            this.place = place;
            return GLib.SOURCE_REMOVE;
        });
    }

    note(event) {
        const now = GLib.get_monotonic_time();
        const held = global.get_pointer()[2] & modifiers;
        if (held !== this.held)
            this.send('hold', '(u)', held);
        this.held = held;
        switch (event?.type()) {
        case Clutter.EventType.KEY_PRESS:
            if (isForWindow(event))
                this.send('type', '(ssx)', nameOf(global.display.focus_window), purposeOf(event), now);
            break;
        case Clutter.EventType.KEY_RELEASE:
            if (this.shortcut && event.get_key_code() !== this.shortcut)
                attempt(() => this.endRepetition());
            this.shortcut = null;
            break;
        case Clutter.EventType.BUTTON_PRESS:
        case Clutter.EventType.TOUCH_BEGIN:
            this.press(event, now);
            break;
        case Clutter.EventType.BUTTON_RELEASE:
            this.send('release', '(b)', isApart(this.pressedAt, event.get_coords()));
        }
    }

    /** GNOME 51 keeps repeating a shortcut's key after Ctrl or Super was released, and programs would receive it. */
    endRepetition() {
        this.keyboard ??= global.stage.context.get_backend().get_default_seat().create_virtual_device(
            Clutter.InputDeviceType.KEYBOARD_DEVICE);
        for (const state of [Clutter.KeyState.PRESSED, Clutter.KeyState.RELEASED])
            this.keyboard.notify_keyval(GLib.get_monotonic_time(), keyWithoutMeaning, state);
    }

    press(event, now) {
        const actors = [];
        for (let actor = global.stage.get_event_actor(event); actor; actor = actor.get_parent())
            actors.push(actor);
        let window = actors.find(actor => actor instanceof Meta.WindowActor)?.meta_window;
        // A notification may belong to any program, but the panel and the dash only belong to the shell.
        const isNotification = actors.some(actor => actor.has_style_class_name?.('message'));
        const processId = window?.get_pid() ?? (isNotification ? 0 : -1);
        while (window?.get_transient_for() && !this.windows().includes(window)) // a menu
            window = window.get_transient_for();
        const [x, y] = event.get_coords();
        // Returning to a window by its title bar doesn't move the cursor. Most programs draw that bar themselves, so the
        // shell doesn't know its height.
        const isReturn = window && !window.has_focus() && y < window.get_frame_rect().y + 40;
        this.pressedAt = isReturn ? undefined : [x, y];
        if (!isReturn)
            this.send('click', '(six)', nameOf(window), processId, now);
    }

    send(method, types, ...values) {
        Gio.DBus.session.call(this.quorin, path, 'org.quorin.Windows', method, new GLib.Variant(types, values), null,
            Gio.DBusCallFlags.NO_AUTO_START, -1, null, null);
    }

    activateAsync([id], call) {
        if (call.get_sender() === this.quorin)
            Main.activateWindow(this.windows().find(window => `${window.get_id()}` === id));
        call.return_value(null);
    }
}
