// What stands around the controls: tabs, function keys, and the entries of a menu.
import { element } from "./element.js";
import { isNew, morphChildren } from "./morph.js";
import { pressed } from "./press.js";
import { getPictureUrl } from "./server.js";

export const KEYS = 6;

export function showTabs(bar, tabs, act) {
  if (!isNew(bar, tabs)) return;
  bar.hidden = !tabs;
  morphChildren(bar, (tabs ?? []).map((tab, index) => element("button", {
    type: "button", hidden: !tab.visible, tabIndex: tab.active ? 0 : -1, ...pressed(() => act(["Tab", index])),
    attributes: { role: "tab", "aria-selected": tab.active, "data-means": tab.title },
  }, tab.title)));
}

export function showMenu(list, items, act) {
  if (!isNew(list, items)) return;
  list.hidden = !items?.length;
  list.className = list.hidden ? "" : "menu";
  morphChildren(list, (items ?? []).map((item) => element("li", {}, element(
    "button",
    {
      type: "button", attributes: { "data-means": item.title },
      className: item.selected ? "selected" : item.goesOn === false ? "choice" : "",
      ...pressed(() => act(item.goesOn ? ["Key", 0] : ["Item", item.id])),
    },
    item.picture
      ? element("img", { src: getPictureUrl(item.picture), alt: "", onerror: ({ target }) => { target.style.visibility = "hidden"; } })
      : null,
    element("span", {}, element("b", {}, item.title), element("small", {}, item.text ?? "")),
  ))));
}

/** F1 to F6, and a key that shows the other six in their place until one is pressed. */
export class KeysBar {
  constructor(bar, act) {
    this.bar = bar;
    this.act = act;
    this.keys = [];
    this.isShifted = false;
  }

  show(keys, isShifted = this.isShifted) {
    this.keys = keys;
    this.isShifted = isShifted;
    if (!isNew(this.bar, [keys, isShifted])) return;
    const hasShifted = keys.slice(KEYS).some((key) => key?.label);
    morphChildren(this.bar, [...Array(KEYS).keys()].map((index) => this.makeKey(index)).concat(element("button", {
      type: "button", disabled: !hasShifted, attributes: { "aria-pressed": isShifted },
      ...pressed(() => this.show(this.keys, !this.isShifted)),
    }, element("small", {}, "⇧"), "Shift")));
  }

  makeKey(place) {
    const index = place + (this.isShifted ? KEYS : 0);
    const key = this.keys[index];
    const goesOn = index === 0 && key?.enabled && key.label && key.label !== "Back";
    return element(
      "button",
      {
        type: "button", className: goesOn ? "main" : "", disabled: !key?.enabled || !key.label,
        attributes: { "data-means": key?.label ?? "" },
        ...pressed(() => { this.show(this.keys, false); this.act(["Key", index]); }),
      },
      element("small", {}, (this.isShifted ? "⇧" : "") + "F" + (place + 1)), key?.label ?? "",
    );
  }
}
