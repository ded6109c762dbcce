// The first screen: the job above all, below it the applications by what they do.
import { element } from "./element.js";
import { pressed } from "./press.js";
import { getPictureUrl } from "./server.js";

export class HomeView {
  #menu = element("div", { className: "menu", onkeydown: (event) => this.#move(event) });
  #root = element("div", { id: "home" }, this.#menu);
  #shown = "";

  constructor(parent, choose) {
    this.choose = choose;
    parent.append(this.#root);
  }

  /** True when these are the items of the first screen: no other menu has groups. */
  show(items) {
    const isHome = Boolean(items?.length) && items.every((item) => item.group);
    this.#root.hidden = !isHome;
    const shown = isHome ? JSON.stringify(items) : "";
    if (shown === this.#shown) return isHome;
    this.#shown = shown;
    const groups = new Map();
    for (const item of isHome ? items : []) groups.set(item.group, [...(groups.get(item.group) ?? []), item]);
    this.#menu.replaceChildren(...[...groups].map(([name, members]) => element(
      "section", {}, element("h2", {}, name), ...members.map((item) => this.#makeTile(item)))));
    // Whoever comes back from a screen finds himself where he left, with the keyboard too.
    const last = this.#root.querySelector(".selected") ?? this.#root.querySelector("button");
    last?.focus({ preventScroll: true });
    last?.scrollIntoView({ block: "nearest" });
    return isHome;
  }

  #makeTile(item) {
    return element(
      "button", {
        type: "button", className: item.selected ? "selected" : "", attributes: { "data-means": item.title },
        ...pressed(() => this.choose(item.id)),
      },
      element("img", { src: getPictureUrl(item.picture), alt: "" }),
      element("span", {}, element("b", {}, item.title), element("small", {}, item.text)),
    );
  }

  /** To the nearest entry in the direction of the arrow. */
  #move(event) {
    const [x, y] = { ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, -1], ArrowDown: [0, 1] }[event.key] ?? [0, 0];
    const from = event.target.closest("button")?.getBoundingClientRect();
    if (!from || (x === 0 && y === 0)) return;
    event.preventDefault();
    const away = (button) => {
      const to = button.getBoundingClientRect();
      const along = (to.left - from.left) * x + (to.top - from.top) * y;
      const aside = Math.abs((to.left - from.left) * y) + Math.abs((to.top - from.top) * x);
      return along > 1 ? along + 3 * aside : Infinity;
    };
    const next = [...this.#root.querySelectorAll("button")].map((button) => [away(button), button]).sort((a, b) => a[0] - b[0])[0];
    if (next[0] < Infinity) {
      next[1].focus();
      next[1].scrollIntoView({ block: "nearest" });
    }
  }
}
