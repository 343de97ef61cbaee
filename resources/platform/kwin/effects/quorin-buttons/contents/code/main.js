// KWin tells only an effect like this one of the buttons, and only one like `quorin-clicks` may call other programs. That
// one is told to read its settings when the first button goes down, and when the last is up.

let isDown = false;

effects.mouseChanged.connect((place, before, buttons) => {
    if (isDown == !!buttons)
        return;
    isDown = !isDown;
    effects.reconfigureEffect("quorin-clicks");
});
