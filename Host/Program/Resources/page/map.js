// The map of a screen: drawn by the program, moved and tapped here.
import { element } from "./element.js";
import { getMap, getMapState } from "./server.js";

export class MapView {
  constructor(ctrl, act) {
    this.place = ctrl.place;
    this.act = act;
    this.element = element("div", { className: "map", attributes: { "aria-label": "Map", tabindex: 0 } });
    this.element.view = this;
    const tool = (text, title, onclick) => element("button", { type: "button", title, onclick, attributes: { "aria-label": title } }, text);
    this.element.append(element(
      "div", { className: "tools" },
      tool("+", "Zoom in", () => this.zoom(2)),
      tool("−", "Zoom out", () => this.zoom(0.5)),
      tool("⌂", "Show all", () => act(["ZoomAll", this.place])),
    ));
    this.listen();
    new ResizeObserver(() => this.draw()).observe(this.element);
  }

  update(revision) {
    if (revision === this.revision) return;
    this.revision = revision;
    this.draw();
  }

  async draw() {
    const { clientWidth: width, clientHeight: height } = this.element;
    if (width === 0 || this.isDrawing) {
      this.isStale = this.isDrawing;
      return;
    }
    this.isDrawing = true;
    const [svg, state] = [await getMap(this.place, width, height), await getMapState(this.place)];
    this.isDrawing = false;
    if (svg !== null && state !== null) this.show(document.importNode(svg, true), state);
    if (this.isStale) {
      this.isStale = false;
      this.draw();
    }
  }

  show(svg, state) {
    this.window = { left: +svg.dataset.left, top: +svg.dataset.top, scale: +svg.dataset.scale };
    this.element.querySelectorAll(":scope > svg, .info, .context").forEach((old) => old.remove());
    this.element.prepend(svg);
    if (state.info) this.element.append(element("p", { className: "info" }, state.info));
    if (state.menu) this.element.append(this.makeMenu(state.menu));
  }

  makeMenu(entries) {
    const menu = element("div", { className: "context", attributes: { role: "menu" } }, ...entries.map((entry, index) =>
      entry.heading
        ? element("span", {}, entry.text)
        : element("button", { type: "button", disabled: !entry.enabled, onclick: () => { menu.remove(); this.act(["ChooseMenuEntry", this.place, index]); } }, entry.text)));
    menu.style.left = (this.menuPlace?.x ?? 0) + "px";
    menu.style.top = (this.menuPlace?.y ?? 0) + "px";
    return menu;
  }

  /** Pixels of the element to what the map counts in. */
  toMap(x, y) {
    return [this.window.left + x / this.window.scale, this.window.top - y / this.window.scale];
  }

  zoom(factor, x = this.element.clientWidth / 2, y = this.element.clientHeight / 2) {
    if (this.window) this.act(["Zoom", this.place, factor, ...this.toMap(x, y)]);
  }

  listen() {
    const map = this.element;
    let start = null;
    const getPlace = (event) => {
      const box = map.getBoundingClientRect();
      return { x: event.clientX - box.left, y: event.clientY - box.top };
    };
    map.onpointerdown = (event) => {
      if (event.target.closest("button, .context") || event.button !== 0) return;
      map.querySelector(".context")?.remove();
      start = getPlace(event);
      map.setPointerCapture(event.pointerId);
    };
    map.onpointermove = (event) => {
      const svg = map.querySelector(":scope > svg");
      if (start === null || svg === null) return;
      const place = getPlace(event);
      svg.style.transform = `translate(${place.x - start.x}px, ${place.y - start.y}px)`;
    };
    map.onpointerup = (event) => {
      if (start === null || !this.window) return;
      const [from, to] = [start, getPlace(event)];
      start = null;
      const wasMoved = Math.hypot(to.x - from.x, to.y - from.y) > 8;
      const [a, b] = [this.toMap(from.x, from.y), this.toMap(to.x, to.y)];
      this.act(wasMoved ? ["Pan", this.place, a[0] - b[0], a[1] - b[1]] : ["Tap", this.place, ...b]);
    };
    map.onwheel = (event) => {
      event.preventDefault();
      const { x, y } = getPlace(event);
      this.zoom(event.deltaY < 0 ? 1.5 : 1 / 1.5, x, y);
    };
    map.oncontextmenu = (event) => {
      event.preventDefault();
      this.menuPlace = getPlace(event);
      if (this.window) this.act(["OpenContextMenu", this.place, ...this.toMap(this.menuPlace.x, this.menuPlace.y)]);
    };
  }
}
