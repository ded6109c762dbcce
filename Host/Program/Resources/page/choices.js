// A full page of choices: easier to hit with a glove than a list that drops down.
import { element } from "./element.js";
import { pressed } from "./press.js";

export function openChoices(title, items, selected, choose) {
  const before = document.activeElement;
  const close = () => { page.remove(); before?.focus(); };
  const page = element(
    "div", { className: "choices", attributes: { role: "dialog", "aria-label": title } },
    element("header", {},
      element("button", { type: "button", className: "close", ...pressed(close), attributes: { "aria-label": "Close" } }, "✕"),
      element("h1", {}, title)),
    element("ul", { className: "menu" }, ...items.map((item) =>
      element("li", {}, element("button", {
        type: "button", className: item.id === selected ? "selected" : "",
        attributes: { "aria-current": item.id === selected }, ...pressed(() => { close(); choose(item.id); }),
      }, item.shown)))),
  );
  document.querySelector("#controller").append(page);
  (page.querySelector(".selected") ?? page.querySelector(".menu button, header button")).focus();
}

let typed = { text: "", time: 0 };
/** Leads to the choice that begins with what is typed. */
export function lookFor(character) {
  const time = performance.now();
  typed = { text: (time - typed.time < 1000 ? typed.text : "") + character.toLowerCase(), time };
  const isMeant = (choice) => choice.textContent.toLowerCase().startsWith(typed.text);
  [...document.querySelectorAll(".choices .menu button")].find(isMeant)?.focus();
}

/** When another screen comes to the front. */
export const closeChoices = () => document.querySelector(".choices")?.remove();
