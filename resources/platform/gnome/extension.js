import Clutter from 'gi://Clutter';
import Gio from 'gi://Gio';
import GLib from 'gi://GLib';
import Meta from 'gi://Meta';
import Shell from 'gi://Shell';
import * as Main from 'resource:///org/gnome/shell/ui/main.js';
import {neededSpaces} from './text.js';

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

/** Whether a window receives this key. Modifiers and the shell's own shortcuts don't count. */
function isForWindow(key) {
    const symbol = key.get_key_symbol();
    const isModifier = (symbol >= Clutter.KEY_Shift_L && symbol <= Clutter.KEY_Hyper_R) ||
        [Clutter.KEY_ISO_Level3_Shift, Clutter.KEY_Mode_switch].includes(symbol);
    const action = global.display.get_keybinding_action(key.get_key_code(), key.get_state());
    return !isModifier && !global.stage.is_grabbed && action === Meta.KeyBindingAction.NONE;
}

/** What the key may do to a text. Quorin only learns this, and never which key it was. */
function purposeOf(key) {
    const symbol = inLowerCase(key.get_key_symbol());
    const [isShift, isControl, isAlt] = [SHIFT_MASK, CONTROL_MASK, MOD1_MASK].map(mask => key.get_state() & mask);
    const isOneOf = group => keys[group].includes(symbol);
    const isTab = [Clutter.KEY_Tab, Clutter.KEY_ISO_Left_Tab].includes(symbol);
    const isDigit = symbol >= Clutter.KEY_1 && symbol <= Clutter.KEY_9;
    if (isControl ? isTab || isOneOf('paging') : isAlt && (isDigit || [Clutter.KEY_Left, Clutter.KEY_Right].includes(symbol)))
        return 'page';
    if (isAlt && isOneOf('toFieldWithAlt'))
        return 'field';
    if (isAlt)
        return /\p{L}/u.test(String.fromCodePoint(Clutter.keysym_to_unicode(symbol))) ? 'underlined' : 'turn';
    if (symbol === Clutter.KEY_Escape)
        return 'turn';
    if (isOneOf('toEnd') || isOneOf('toStart')) {
        if (isShift && isOneOf('toStart'))
            return 'selectBack';
        return isShift || [Clutter.KEY_F3, Clutter.KEY_F6].includes(symbol) ? 'select' : 'move';
    }
    if (isControl ? symbol === Clutter.KEY_v : isShift && symbol === Clutter.KEY_Insert)
        return 'paste';
    if (isTab)
        return 'tab';
    if (!isControl)
        return (symbol >= Clutter.KEY_F1 && symbol <= Clutter.KEY_F35) || symbol === Clutter.KEY_Menu ? 'turn' : 'text';
    if (symbol === Clutter.KEY_z && !isShift)
        return 'undo';
    if ([Clutter.KEY_c, Clutter.KEY_Insert].includes(symbol) || isOneOf('staying'))
        return 'copy';
    if (isShift && symbol === Clutter.KEY_a) // attaches a file in Thunderbird, and searches for a tab in Chromium
        return 'turn';
    if (isOneOf('searching'))
        return 'select';
    if (isOneOf('toField'))
        return 'field';
    return isOneOf('editing') ? 'text' : 'turn';
}

/** Whether a point is inside a window, and not on the edge that resizes it, where the pointer looks similar to text's. */
function isInFrame(window, x, y) {
    const frame = window.get_frame_rect();
    return x > frame.x && x < frame.x + frame.width - 1 && y > frame.y && y < frame.y + frame.height - 1;
}

/** Whether this is a program's icon in the panel, or in the icon's menu. */
function isTrayIcon(actor) {
    const icons = Object.entries(Main.panel.statusArea).filter(([name]) => name.startsWith('appindicator-'));
    return icons.some(([, icon]) => icon?.contains(actor) || icon?.menu?.actor.contains(actor));
}

/** In microseconds. Some programs wait longer than others for the second click. */
const doubleClickTime = 500000;

/** Whether a click or a drag ended in another place than it began. */
const isApart = ([x, y], [endX, endY]) => Math.hypot(endX - x, endY - y) >= 4;

/** Whether a drag may have been a click on a tab or a conversation, and not on a scroll bar. */
const isUnsteadyClick = ([x, y], [endX, endY]) => Math.abs(endY - y) <= Math.max(10, Math.abs(endX - x));

/** Whether the pointer has the shape for text. Its hot spot is in the middle, and that of other shapes is further up. */
function isPointerOverText() {
    const tracker = global.backend.get_cursor_tracker();
    return tracker.get_hot()[1] > (tracker.get_sprite()?.get_height() ?? 0) / 3;
}

/** Whether there's text to the right of this point. */
async function isBeforeText(x, y) {
    const {default: GdkPixbuf} = await import('gi://GdkPixbuf');
    const caret = 4;
    const image = Gio.MemoryOutputStream.new_resizable();
    await new Promise(done => new Shell.Screenshot().screenshot_area(x + caret, y - 7, 60, 14, image, done));
    image.close(null);
    const stream = Gio.MemoryInputStream.new_from_bytes(image.steal_as_bytes());
    const picture = GdkPixbuf.Pixbuf.new_from_stream(stream, null);
    const pixels = picture.get_pixels();
    // Only compare pixels in the same row, because the caret's line may have another background color.
    for (let row = 0; row < picture.height; row++) {
        const start = row * picture.rowstride;
        for (let i = start + picture.n_channels; i < start + picture.width * picture.n_channels; i++) {
            if (pixels[i] !== pixels[i - picture.n_channels])
                return true;
        }
    }
    return false;
}

/** Reports windows, the pointer, when a key or a button is pressed, and whether the caret is next to a word, but only to
 * Quorin. Also activates a window when Quorin asks for it. */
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
            'window-created', (display, window) => this.noteNew(window), this));
        attempt(() => global.workspace_manager.connectObject('active-workspace-changed', changed, this));
        attempt(() => global.stage.connectObject('notify::is-grabbed', changed, this));
        attempt(() => Main.messageTray.connectObject('notify::visible', changed, this));
        attempt(() => Main.inputMethod.connectObject('surrounding-text-set', () => this.noteText(), this));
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
        for (const source of [global.display, global.workspace_manager, global.stage, Main.messageTray, Main.inputMethod,
            ...global.display.list_all_windows()])
            attempt(() => source.disconnectObject(this));
        this.send('tell', '(s)', '');
        this.quorin = this.moving = this.pointing = this.place = this.told = this.held = null;
    }

    noteNew(window) {
        this.follow(window);
        if (!this.windows().includes(window) && window.get_pid() === global.display.focus_window?.get_pid())
            this.send('open', '()');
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
                this.send('type', '(ssx)', nameOf(global.display.focus_window), this.purposeOf(event), now);
            break;
        case Clutter.EventType.BUTTON_PRESS:
        case Clutter.EventType.TOUCH_BEGIN:
            this.press(event, now);
            break;
        case Clutter.EventType.BUTTON_RELEASE:
            this.release(event);
        }
    }

    /** A command such as "/query ben" opens another conversation. On many web pages, the key moves to a search field. */
    purposeOf(key) {
        const symbol = key.get_key_symbol();
        const purpose = purposeOf(key);
        const window = global.display.focus_window;
        const isCommand = symbol === Clutter.KEY_slash && this.lineWindow !== window;
        const isCharacter = purpose === 'text' && symbol < Clutter.KEY_BackSpace; // all characters have smaller numbers
        this.lineWindow = isCharacter ? window : null; // where the last key wrote something, so the line has begun
        return isCommand ? 'field' : purpose;
    }

    /** Programs tell the input method which text is around the caret. Quorin only learns whether it's next to a word. */
    noteText() {
        const [text, caret, anchor] = Main.inputMethod.getSurroundingText();
        if (!global.stage.is_grabbed) // otherwise, it's the shell's own text
            this.send('placeCaret', '(sbb)', nameOf(global.display.focus_window), ...neededSpaces(text ?? '', caret, anchor));
    }

    press(event, now) {
        const [window, isMenu] = this.windowAt(event);
        this.send('click', '(sx)', nameOf(window), now);
        const isTouch = event.type() === Clutter.EventType.TOUCH_BEGIN; // a touch doesn't move the pointer
        const before = this.pressed;
        this.pressed = null;
        if (attempt(() => isTrayIcon(global.stage.get_event_actor(event)))) // it may open another page in any window
            this.windows().forEach(other => this.send('use', '(ssx)', nameOf(other), 'page', now));
        if (!window)
            return;
        const place = event.get_coords();
        const isOverText = isTouch || (isInFrame(window, ...place) && attempt(isPointerOverText));
        this.pressed = {window, now, place, isMenu, isOverText, isFront: window.has_focus()};
        if (!isOverText)
            return;
        if (window.has_focus())
            this.send('use', '(ssx)', nameOf(window), 'text', now);
        else
            this.comeBack(window, now, ...place);
        const isSecond = before?.window === window && now - before.now < doubleClickTime && !isApart(place, before.place);
        const isRight = !isTouch && event.get_button() === Clutter.BUTTON_SECONDARY; // keeps what's selected there
        if (isSecond || isRight || event.get_state() & SHIFT_MASK)
            this.send('select', '(sx)', nameOf(window), now);
    }

    /** Users who return to a window to continue writing click after its text. */
    async comeBack(window, now, x, y) {
        const isInText = await isBeforeText(x, y).catch(() => true);
        if (this.quorin)
            this.send('use', '(ssx)', nameOf(window), isInText ? 'text' : 'back', now);
    }

    release(event) {
        if (!this.pressed)
            return;
        const {window, now, place, isMenu, isOverText, isFront} = this.pressed;
        // A drag from the margin into the text selects some, too. Others move a scroll bar or the window.
        const isDrag = isApart(place, event.get_coords());
        if (!isOverText && (!isDrag || isUnsteadyClick(place, event.get_coords())))
            this.send('use', '(ssx)', nameOf(window), isFront && !isDrag ? 'tool' : 'page', now);
        if (isMenu || (isDrag && (isOverText || attempt(isPointerOverText))))
            this.send('select', '(sx)', nameOf(window), now);
    }

    /** The window, and whether it was clicked in one of its menus. */
    windowAt(event) {
        let actor = global.stage.get_event_actor(event);
        while (actor && !(actor instanceof Meta.WindowActor))
            actor = actor.get_parent();
        const clicked = actor?.meta_window;
        let window = clicked;
        while (window?.get_transient_for() && !this.windows().includes(window))
            window = window.get_transient_for();
        return [window, window !== clicked];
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
