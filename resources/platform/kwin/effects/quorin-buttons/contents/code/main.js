// KWin only reports mouse buttons to effects of this kind, but only effects like `quorin-clicks` can call other programs.
// So this one signals the other by making it reload its settings, once when the first button is pressed, and once when
// the last one is released.

let isDown = false;

effects.mouseChanged.connect((place, before, buttons) => {
    if (isDown == !!buttons)
        return;
    isDown = !isDown;
    effects.reconfigureEffect("quorin-clicks");
});
