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

/** Whether the caret is right behind a word, so that the next one needs a space. Quorin's TypedText does the same with
 * what it sees in X11. */
export function isBehindWord(text, caret, anchor) {
    const characters = [...text];
    const isInsideWord = isWritten.test(characters[caret] ?? '');
    return caret === anchor && !isInsideWord &&
        characters.slice(Math.max(0, caret - 64), caret).reduce(needsSpaceBehind, false);
}
