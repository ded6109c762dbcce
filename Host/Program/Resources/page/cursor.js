// Where the keyboard's cursor stands. It follows the program, but never leaves somebody who types.
import { isTyping } from "./typed.js";

let known = null; // how often the program has put the cursor somewhere
let isTouched = false;

addEventListener("pointerdown", (event) => { isTouched = event.pointerType === "touch"; }, true);
addEventListener("keydown", () => { isTouched = false; }, true);

export const findMarked = () => document.querySelector(
  "#ctrls > .focus :is(input, button, [tabindex='0']), #ctrls > .focus[tabindex='0']");
/** A form that begins with an empty field is there to be filled in; elsewhere digits are quick codes. */
const findEmpty = () => {
  const first = document.querySelector("#ctrls > .line:first-child input.entry");
  return first?.value === "" ? first : null;
};
export const findChosenItem = () => document.querySelector("#menu:not([hidden]) .selected");
const findStart = () => findChosenItem() ?? document.querySelector(
  "#menu:not([hidden]) button, #ctrls > .list:first-child .row[tabindex='0']") ?? findEmpty();

function put(find) {
  const before = document.activeElement;
  const move = () => {
    if (isTyping()) setTimeout(move, 200);
    else if (document.activeElement === before || document.activeElement === document.body) find()?.focus();
  };
  move();
}

/** On a new screen a touched one stays without: its keyboard would cover half of it. */
export function followProgram({ cursor }, isOther) {
  const isAsked = cursor !== known; // also after the page was loaded again: what is typed goes on where it was
  known = cursor;
  // A key that was pressed is another one now, and no arrow leads down from it.
  if (isOther && document.activeElement.closest("#keys")) document.activeElement.blur();
  if (isOther ? isTouched : !isAsked) return;
  put(isAsked && findMarked() ? findMarked : isOther ? findStart : () => null);
}
