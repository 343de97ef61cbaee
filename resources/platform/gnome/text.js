const isWritten = /[\p{L}\p{N}\p{M}]/u;
const hasNoSpaces = /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmer}\p{sc=Myanmar}]/u;

/** `isInWord` means that the previous character also needs a space after it. */
function needsSpaceBehind(isInWord, character) {
    if (isWritten.test(character))
        return !hasNoSpaces.test(character);
    if ('"“”„«»*_`'.includes(character)) // at the beginning or end of a quotation
        return isInWord;
    if ('-–—'.includes(character)) // "self-", but "on Monday -"
        return !isInWord;
    return '.,;:!?…)]}%&+=€'.includes(character);
}

/** Whether a text that's inserted at the caret needs a space before and after it. Quorin's TypedText also knows the former
 * from what it sees in X11. */
export function neededSpaces(text, caret, anchor) {
    const characters = [...text];
    const next = characters[caret] ?? '';
    const isBeforeWord = isWritten.test(next);
    if (caret !== anchor || (isBeforeWord && isWritten.test(characters[caret - 1] ?? ''))) // selected, or inside a word
        return [false, false];
    const isBehindWord = characters.slice(Math.max(0, caret - 64), caret).reduce(needsSpaceBehind, false);
    return [isBehindWord, isBeforeWord && !hasNoSpaces.test(next)];
}
