// The map of a screen: drawn by the program, moved and tapped here.
import { element } from "./element.js";
import { act as ask, getMap, getMapState, getPictureUrl } from "./server.js";

const VIEWS = { 0: "Plan", 1: "Oblique", 2: "Navigation", 4: "Cross section", 5: "Along the line", 6: "Stake" };
const OBJECT_TYPES = { 0: "Points", 1: "Lines", 2: "Areas", 3: "Design edges", 4: "Design lines", 13: "IFC objects" };
const TOOLS = 64; // what is drawn keeps clear of them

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
      tool("☰", "Views and layers", () => this.toggleSettings()),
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
    const { clientWidth, clientHeight: height } = this.element;
    const width = clientWidth - TOOLS;
    if (clientWidth === 0 || this.isDrawing) {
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
    this.state = state;
    const hadSettings = this.element.querySelector(".settings") !== null;
    this.element.querySelectorAll(":scope > svg, .notes, .context").forEach((old) => old.remove());
    this.element.prepend(svg);
    const lines = state.navigation.panel ?? [];
    this.element.append(element("div", { className: "notes" },
      state.info ? element("p", { className: "info" }, state.info) : null,
      state.icon ? element("img", { src: getPictureUrl(state.icon), alt: "" }) : null,
      lines.length === 0 ? null : element("div", { className: "guidance" }, ...lines.map((line) =>
        element("p", { className: (line.large ? "large" : "") + (line.inside ? " inside" : "") }, line.text)))));
    if (state.menu) this.element.append(this.makeMenu(state.menu));
    if (hadSettings) this.toggleSettings();
  }

  /** What the user chooses for himself: the view and what it shows of the jobs. */
  toggleSettings() {
    const open = this.element.querySelector(".settings");
    if (open !== null || !this.state) return open?.remove();
    const { view, views, off, allLayers } = this.state;
    const entry = (role, text, isOn, ...call) => element("button", {
      type: "button", attributes: { role, "aria-checked": isOn }, onclick: () => this.act([call[0], this.place, ...call.slice(1)]),
    }, text);
    this.element.append(element("div", { className: "context settings", attributes: { role: "menu" } },
      ...views.map((offered) => entry("menuitemradio", VIEWS[offered], offered === view, "ShowView", offered)),
      element("span", {}, "Show"),
      ...Object.entries(OBJECT_TYPES).map(([type, text]) =>
        entry("menuitemcheckbox", text, !off.includes(+type), "ShowObjectType", +type, off.includes(+type))),
      entry("menuitemcheckbox", "All section layers", allLayers, "ShowAllXSectionLayers", !allLayers)));
  }

  /** Without what can't be chosen now: that would only fill the small map. */
  makeMenu(entries) {
    const menu = element("div", { className: "context", attributes: { role: "menu" } });
    let isSeparated = true;
    entries.forEach((entry, index) => {
      const isSeparator = entry.heading && !entry.text;
      if (!entry.enabled || (isSeparator && isSeparated)) return;
      isSeparated = isSeparator;
      menu.append(entry.heading
        ? element("span", { className: isSeparator ? "separator" : "" }, entry.text)
        : element("button", { type: "button", onclick: () => { menu.remove(); this.act(["ChooseMenuEntry", this.place, index]); } }, entry.text));
    });
    if (menu.lastChild?.className === "separator") menu.lastChild.remove();
    menu.style.left = (this.menuPlace?.x ?? 0) + "px";
    menu.style.top = (this.menuPlace?.y ?? 0) + "px";
    return menu;
  }

  /** Pixels of the element to what the map counts in. */
  toMap(x, y) {
    return [this.window.left + x / this.window.scale, this.window.top - y / this.window.scale];
  }

  zoom(factor, x = (this.element.clientWidth - TOOLS) / 2, y = this.element.clientHeight / 2) {
    if (this.window) this.act(["Zoom", this.place, factor, ...this.toMap(x, y)]);
  }

  listen() {
    const map = this.element;
    let start = null;
    const getPlace = (event) => {
      const box = map.getBoundingClientRect();
      return { x: event.clientX - box.left, y: event.clientY - box.top };
    };
    const putBack = () => { const svg = map.querySelector(":scope > svg"); if (svg) svg.style.transform = ""; };
    map.onpointercancel = () => { start = null; putBack(); };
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
      if (!wasMoved) putBack();
      const [a, b] = [this.toMap(from.x, from.y), this.toMap(to.x, to.y)];
      if (wasMoved) this.act(["Pan", this.place, a[0] - b[0], a[1] - b[1]]);
      else ask(["Tap", this.place, ...b]); // that nothing is there can be seen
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
