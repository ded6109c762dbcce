// What lies over the screen until it is answered: a message, or how far a calculation is.
import { findChosenItem } from "./cursor.js";
import { element } from "./element.js";
import { morphChildren } from "./morph.js";
import { pressed } from "./press.js";
import { isTyping } from "./typed.js";

const find = (id) => document.getElementById(id);
let before = null; // had the cursor

export const isAsked = () => !find("message").hidden;

/** Who is typing finishes the word first: the next key would be the answer. */
function takeCursor() {
  const sheet = find("message");
  if (sheet.hidden || sheet.contains(document.activeElement)) return;
  if (isTyping()) {
    setTimeout(takeCursor, 200);
    return;
  }
  before = document.activeElement;
  sheet.querySelector("#message-keys button")?.focus();
}

export function showMessage(message, act) {
  const sheet = find("message");
  const wasOpen = !sheet.hidden;
  sheet.hidden = message === null;
  if (message === null) {
    // The hidden key keeps the cursor until the browser draws. The answer may have chosen something in a menu.
    if (wasOpen && (document.activeElement === document.body || sheet.contains(document.activeElement))) {
      (document.querySelector("#file button") ?? findChosenItem() ?? before)?.focus();
    }
    before = null;
    return;
  }
  const isNext = wasOpen && find("message-text").textContent !== message.text;
  sheet.querySelector(".sheet").className = "sheet" + (message.type === 0 ? " bad" : "");
  find("message-text").textContent = message.text;
  find("message-time").hidden = message.secondsLeft === null;
  find("message-time").textContent = `Closes in ${message.secondsLeft} s`;
  const keys = message.keys.map((key, index) => ({ ...key, index })).filter((key) => key.label !== undefined);
  const makeKey = (label, isMain, isEnabled, call) => element("button", {
    type: "button", className: isMain ? "" : "quiet", disabled: !isEnabled, attributes: { "data-means": message.text + label },
    ...pressed(() => act(call)),
  }, label);
  const made = keys.map((key, place) => makeKey(key.label, place === 0, key.enabled, ["Key", key.index]));
  if (made.length === 0 && message.canBeLeft) made.push(makeKey("Close", true, true, ["Escape"]));
  morphChildren(find("message-keys"), made);
  if (!wasOpen) takeCursor();
  // The next question begins at its own main key, not where the last one was answered.
  else if (isNext && sheet.contains(document.activeElement)) find("message-keys").querySelector("button")?.focus();
}

export function showProgress(progress) {
  find("progress").hidden = progress === null;
  if (progress === null) return;
  find("progress-title").textContent = progress.title;
  find("progress-text").textContent = progress.text;
  find("progress-cancel").hidden = !progress.canBeCancelled;
  const bar = find("progress").querySelector("progress");
  if (progress.percent < 0) bar.removeAttribute("value");
  else bar.value = progress.percent;
}
