// Everything can be reached with Tab, arrows, Enter and Escape, and the function keys work as on the controller.
import { watchBack } from "./back.js";
import { KEYS } from "./bars.js";
import { lookFor } from "./choices.js";
import { forgetSearch } from "./lists.js";
import { isAsked } from "./message.js";
import { endPress, isTail } from "./press.js";
import { drop, findField, handOver, isTyping } from "./typed.js";

const BARS = "#tabs, #keys, #message-keys";

/** What can be worked with now: the topmost layer. */
const getLayer = () =>
  document.querySelector("#message:not([hidden])") ?? document.querySelector("#progress:not([hidden])")
  ?? document.querySelector(".choices") ?? document.getElementById("controller");

const getStops = () => [...getLayer().querySelectorAll("button, input, select, [tabindex]")]
  .filter((stop) => !stop.disabled && stop.tabIndex >= 0 && stop.checkVisibility());

/** Where the keyboard begins on a screen that has put the cursor nowhere: with what can be filled in. */
function begin() {
  const stops = getStops();
  const starts = stops.filter((stop) => stop.closest("#screen, .menu"));
  (starts.find((stop) => !stop.closest(".map")) ?? starts[0] ?? stops[0])?.focus();
}

/** Where the arrows go on from when nothing has the cursor: the chosen dot, or the field whose list was open. */
const findOrigin = () => {
  const origin = document.querySelector("#ctrls > .line:first-child [type=radio]")
    ? document.querySelector("#ctrls [type=radio]:checked") : document.querySelector("#ctrls > .focus button.entry");
  return getStops().includes(origin) ? origin : null;
};

function moveAlong(target, step) {
  const row = target.closest(".row");
  const next = row && (step > 0 ? row.nextElementSibling : row.previousElementSibling);
  if (next) return next.focus();
  // Behind the last row would be the key that stores: only Tab leads there.
  if (row && (turnPage(row, step) || step > 0)) return undefined;
  // Lists, bars and maps are one stop each: the arrows lead through them, and on from there.
  const group = target.closest(BARS + ", tbody, .map");
  const all = getStops();
  const from = group ? all.find((stop) => group.contains(stop)) : target;
  // From below the field comes before the list beside it, which takes no text.
  const isPassed = (stop) => group?.contains(stop) || stop.matches(".map *") || (step < 0 && stop.matches(".picker"));
  const stops = all.filter((stop) => stop === from || !isPassed(stop));
  const place = stops.indexOf(from);
  return place === -1 ? begin() : stops[place + step]?.focus();
}

/** The rows that the page shows change, the cursor stays where it is. */
function turnPage(row, step) {
  const button = row.closest(".list").querySelector(step > 0 ? ".pager .down" : ".pager .up");
  if (!button || button.disabled) return false;
  const { parentElement: body } = row;
  (step > 0 ? body.firstElementChild : body.lastElementChild).focus();
  button.click();
  return true;
}

function moveInBar(bar, target, step) {
  const buttons = [...bar.querySelectorAll("button:enabled")].filter((button) => button.checkVisibility());
  buttons[buttons.indexOf(target) + step]?.focus();
}

/** From a field to the next thing to fill in, and from the last one to the keys. */
function goOn(field) {
  const passed = ".picker, .undo, .pager button, .map, .map *" + (field.type === "radio" ? ", [type=radio]" : "");
  const stops = getStops().filter((stop) => stop === field || !stop.matches(passed));
  stops[stops.indexOf(field) + 1]?.focus();
}

export function listen({ act, leave, readKey }) {
  /**
   * Function keys work on what is chosen in a list, a menu or what a field offers: the row or entry where the cursor
   * stands. A click would mark or unmark some rows.
   */
  const chooseAtCursor = (target) => {
    target.closest?.("#menu .choice, .choices .menu button")?.click();
    const row = target.closest?.(".list .row");  // the panels beside the screen have rows of buttons
    if (!row) return;
    forgetSearch();
    if (row.matches(":not(.selected)") || row.querySelector(".mark")) {
      act(["Choose", row.closest(".list").dataset.ctrl, JSON.parse(row.dataset.row)]);
    }
  };

  const pressEnter = (target) => {
    const row = target.closest(".row");
    if (row) {
      // In a list the second Enter goes on with the chosen row; what a field offers is only chosen.
      if (row.matches(".selected") && !row.querySelector(".mark") && !row.closest(".dropped")) act(["Key", 0]);
      else row.click();
    } else if (target.matches("[type=radio]:checked")) {
      goOn(target);
    } else if (target.matches("input[type=checkbox], input[type=radio]")) {
      target.click();
    } else if (target.matches("input")) {
      handOver();
      goOn(target);
    } else if (getLayer().id === "message") {
      getLayer().querySelector("button")?.click(); // a click beside the keys has taken the cursor from them
    } else if (!target.closest("[tabindex]")) {
      act(["Key", 0]);
    }
  };

  /** A field's own text first, then what lies on top, then the screen. */
  const escape = (target) => {
    const file = document.querySelector("#file button");
    if (file && !isAsked()) return file.click();
    const close = document.querySelector(".choices .close, .map .context, :has(> .dropped) :is(.picker, button.entry)");
    if (close && getLayer().contains(close)) {
      close.click();
      close.focus();
    } else if (target.matches(".search") && target.value) {
      target.value = "";
    } else if (isAsked() || !drop(target.dataset?.handle)) {
      leave();
    } else {
      findField(target.dataset.handle)?.select();
    }
  };

  /** Digits typed where no field is: the quick codes of the field. A long list and choices look for what is typed. */
  const typeOutside = ({ key, target }) => {
    const search = document.querySelector("#ctrls .search");
    const isCode = /^[0-9.,]$/.test(key);
    if (getLayer().matches(".choices")) return lookFor(key);
    if (getLayer().id !== "controller" || isTyping()) return;
    if (target.matches("button.entry") && !isCode) {
      target.click();
      lookFor(key);
    } else if (search) {
      search.focus(); // the browser types the character there
    } else if (isCode) {
      act(["Code", (key === "," ? "." : key).charCodeAt(0)]);
    }
  };

  /** What the key does now. In a field Enter only goes on to the next one. */
  const getMeaning = (target, index) => {
    if (index !== null) return readKey(index);
    const pressed = target.closest("button, .row");
    return pressed ? pressed.dataset.means ?? pressed.textContent : target.matches("input") ? undefined : readKey(0);
  };

  addEventListener("keydown", (event) => {
    const { key, target } = event;
    const functionKey = /^F([1-6])$/.exec(key);
    const isOnce = functionKey || key === "Enter" || key === "Escape";
    if (!isOnce) return endPress();
    const index = functionKey && Number(functionKey[1]) - 1 + (event.shiftKey ? KEYS : 0);
    const meaning = key === "Escape" ? undefined : getMeaning(target, index);
    if (meaning === undefined) endPress();
    // Held down, it counts once; and the browser's own F keys would leave the page.
    if (event.repeat || (meaning !== undefined && isTail(key, meaning))) {
      event.preventDefault();
      event.stopPropagation();
    } else if (functionKey) {
      event.preventDefault();
      if (getLayer().matches(".choices") && index !== 0) return; // it covers the other keys
      chooseAtCursor(target);
      act(["Key", index]);
    } else if (key === "Escape") {
      event.preventDefault();
      escape(target);
    }
  }, true);

  addEventListener("keydown", (event) => {
    const { key, target } = event;
    if (event.defaultPrevented || event.ctrlKey || event.altKey || event.metaKey || target.closest("#site")) return;
    const isText = target.matches("input:not([type=checkbox], [type=radio], [type=range]), select");
    const bar = target.closest(BARS);
    if (key === "ArrowDown" || key === "ArrowUp") {
      event.preventDefault();
      const from = (target === document.body && findOrigin()) || target;
      moveAlong(from, key === "ArrowDown" ? 1 : -1);
      // From one choice to the next the dot goes with the cursor, or the keys would go on with the other one.
      const reached = document.activeElement;
      if (reached !== from && from.type === "radio" && reached.type === "radio") reached.click();
    } else if (bar && (key === "ArrowRight" || key === "ArrowLeft")) {
      event.preventDefault();
      moveInBar(bar, target, key === "ArrowRight" ? 1 : -1);
    } else if (key === "Enter" && !target.closest("button")) {
      event.preventDefault();
      pressEnter(target);
    } else if (key === " " && target.querySelector(":scope > .mark")) {
      event.preventDefault();
      if (!event.repeat) target.click();
    } else if (key === "Tab" && !getLayer().contains(target)) {
      event.preventDefault();
      begin();
    } else if (key.length === 1 && key !== " " && !isText) {
      typeOutside(event);
    }
  });
  watchBack(escape);
}
