// The map of a screen: drawn by the program, moved and tapped here.
import { element, svgElement } from "./element.js";
import { morph } from "./morph.js";
import { pressed } from "./press.js";
import { act as ask, getMap, getMapState, getPictureUrl } from "./server.js";

const VIEWS = { 0: "Plan", 1: "Oblique", 2: "Navigation", 4: "Cross section", 5: "Along the line", 6: "Stake" };
const OBJECT_TYPES = { 0: "Points", 1: "Lines", 2: "Areas", 3: "Design edges", 4: "Design lines", 13: "IFC objects" };
const TOOLS = 64; // what is drawn keeps clear of them
const STILL = 8; // pixels that a finger strays while it taps
const LONG_PRESS = 500; // milliseconds
const ARROW_STEP = 0.25; // of the map
const ARROWS = { ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, 1], ArrowDown: [0, -1] };

/** Resolves once the dots can be seen: a drawing without them would flicker. */
async function waitForDots(svg) {
  await Promise.all([...svg.querySelectorAll("image")].map((image) =>
    new Promise((resolve) => { image.onload = resolve; image.onerror = resolve; })
      .then(() => image.decode?.()).catch(() => {})));
}

export class MapView {
  constructor(ctrl, act) {
    this.change(ctrl);
    this.act = act;
    this.element = element("div", { className: ctrl.answer ? "map answer" : "map", attributes: { "aria-label": "Map", tabindex: 0 } });
    this.element.view = this;
    this.drawn = null; // the part of the plane that the drawing shows: left, top, and pixels for a metre
    this.wanted = null; // the part that the user has moved to
    this.parts = {};
    this.pointers = new Map();
    const tool = (text, title, act) =>
      element("button", { type: "button", title, attributes: { "aria-label": title }, ...pressed(act) }, text);
    this.element.append(element(
      "div", { className: "tools" },
      tool("+", "Zoom in", () => this.zoom(2)),
      tool("−", "Zoom out", () => this.zoom(0.5)),
      tool("⌂", "Show all", () => this.call("ZoomAll")),
      tool("☰", "Views and layers", () => this.toggleSettings()),
    ));
    this.listen();
    new ResizeObserver(() => this.draw()).observe(this.element);
  }

  change(ctrl) {
    this.place = ctrl.handle ?? ctrl.place;
  }

  update(revision) {
    if (revision !== this.revision) this.draw();
  }

  /** One drawing at a time. What has changed meanwhile is in the next. */
  async draw() {
    this.isStale = true;
    if (this.isDrawing) return;
    this.isDrawing = true;
    try {
      while (this.isStale) {
        this.isStale = false;
        await this.drawOnce();
      }
    } finally {
      this.isDrawing = false;
    }
  }

  async drawOnce() {
    const { clientWidth, clientHeight } = this.element;
    if (clientWidth === 0) return;
    const { drawn, wanted, place } = this;
    if (wanted !== drawn) {
      await ask(["Zoom", place, wanted.scale / drawn.scale, drawn.left, drawn.top],
        ["Pan", place, wanted.left - drawn.left, wanted.top - drawn.top]);
    }
    const [svg, state] = await Promise.all([getMap(place, clientWidth - TOOLS, clientHeight), getMapState(place)]);
    if (svg === null || state === null) return;
    await this.show(document.importNode(svg, true), state, wanted);
  }

  async show(svg, state, wanted) {
    const { left, top, scale, revision } = svg.dataset;
    const frame = svgElement("svg", { class: "frame", width: svg.getAttribute("width"), height: svg.getAttribute("height") });
    frame.setAttribute("viewBox", svg.getAttribute("viewBox"));
    frame.append(svg.querySelector(".scale"));
    svg.classList.add("ground", "coming");
    this.element.prepend(svg);
    await waitForDots(svg);

    this.element.querySelectorAll(":scope > .ground:not(.coming), :scope > .frame").forEach((old) => old.remove());
    svg.classList.remove("coming");
    svg.after(frame);
    this.drawn = { left: +left, top: +top, scale: +scale };
    if (this.wanted === wanted) this.wanted = this.drawn;
    this.revision = +revision;
    this.state = state;
    this.follow();
    this.showParts(state);
  }

  /** The old drawing where it belongs until the new one is there. */
  follow() {
    const { drawn, wanted } = this;
    const svg = this.element.querySelector(":scope > .ground:not(.coming)");
    if (svg === null) return;
    const [h, v] = [(drawn.left - wanted.left) * wanted.scale, (wanted.top - drawn.top) * wanted.scale];
    svg.style.transform = drawn === wanted ? "" : `translate(${h}px, ${v}px) scale(${wanted.scale / drawn.scale})`;
    this.element.querySelector(":scope > .frame").classList.toggle("outdated", drawn.scale !== wanted.scale);
  }

  showParts(state) {
    const lines = state.navigation.panel ?? [];
    this.put("notes", [state.info, state.beyond, state.icon, lines], () => element("div", { className: "notes" },
      state.info ? element("p", { className: state.beyond ? "info beyond" : "info" }, state.info) : null,
      state.icon ? element("img", { src: getPictureUrl(state.icon), alt: "" }) : null,
      lines.length === 0 ? null : element("div", { className: "guidance" }, ...lines.map((line) =>
        element("p", { className: (line.large ? "large" : "") + (line.inside ? " inside" : "") }, line.text)))));
    this.put("menu", this.menuPlace && state.menu ? [state.menu, this.menuPlace] : null, () => this.makeMenu(state.menu));
    this.put("settings", this.hasSettings ? [state.view, state.views, state.off, state.allLayers] : null, () => this.makeSettings(state));
  }

  /** Only what reads otherwise is drawn anew: what is being pressed must not vanish. */
  put(name, content, make) {
    const key = JSON.stringify(content);
    const { key: oldKey, element: old } = this.parts[name] ?? {};
    if (oldKey === key) return;
    const made = content === null ? null : make();
    const shown = old && made ? morph(old, made) : made;
    this.parts[name] = { key, element: shown };
    if (shown === null) {
      if (old?.contains(document.activeElement)) this.element.focus();
      old?.remove();
      return;
    }
    if (!old) this.element.append(shown);
    if (name === "menu") this.keepInside(shown);
    if (!old && this.element.querySelector(":focus-visible")) shown.querySelector("button")?.focus(); // the keyboard has opened it
  }

  /** A menu on the map. Escape closes it by a click that no finger makes. */
  makeContext(className, ...entries) {
    const onclick = (event) => { if (event.detail === 0 && event.target === event.currentTarget) this.closeMenus(); };
    const onkeydown = (event) => {
      const { [event.key]: arrow } = ARROWS;
      if (!arrow) return;
      event.preventDefault();
      event.stopPropagation();
      const buttons = [...event.currentTarget.querySelectorAll("button")];
      buttons[buttons.indexOf(event.target) - arrow[1]]?.focus();
    };
    return element("div", { className: "context " + className, attributes: { role: "menu" }, onclick, onkeydown }, ...entries);
  }

  /** What the user chooses for himself: the view and what it shows of the jobs. */
  toggleSettings() {
    this.hasSettings = !this.hasSettings;
    if (this.state) this.showParts(this.state);
  }

  makeSettings({ view, views, off, allLayers }) {
    const entry = (role, text, isOn, choose) =>
      element("button", { type: "button", attributes: { role, "aria-checked": isOn }, ...pressed(choose) }, text);
    const showView = (offered) => () => { this.closeMenus(); this.call("ShowView", offered); };
    return this.makeContext("settings",
      ...views.map((offered) => entry("menuitemradio", VIEWS[offered], offered === view, showView(offered))),
      element("span", {}, "Show"),
      ...Object.entries(OBJECT_TYPES).map(([type, text]) =>
        entry("menuitemcheckbox", text, !off.includes(+type), () => this.call("ShowObjectType", +type, off.includes(+type)))),
      entry("menuitemcheckbox", "All section layers", allLayers, () => this.call("ShowAllXSectionLayers", !allLayers)));
  }

  /** Without what can't be chosen now: that would only fill the small map. */
  makeMenu(entries) {
    const menu = this.makeContext("");
    const choose = (index) => () => { this.closeMenus(); this.act(["ChooseMenuEntry", this.place, index]); };
    let isSeparated = true;
    entries.forEach((entry, index) => {
      const isSeparator = entry.heading && !entry.text;
      const isIdle = entry.heading && entry.text && !entries.some((below) => below.parent === entry.id && below.enabled);
      if (!entry.enabled || isIdle || (isSeparator && isSeparated)) return;
      isSeparated = isSeparator;
      menu.append(entry.heading
        ? element("span", { className: isSeparator ? "separator" : "" }, entry.text)
        : element("button", { type: "button", ...pressed(choose(index)) }, entry.text));
    });
    if (menu.lastChild?.className === "separator") menu.lastChild.remove();
    return menu;
  }

  keepInside(menu) {
    const { clientWidth, clientHeight } = this.element;
    menu.style.left = Math.max(0, Math.min(this.menuPlace.x, clientWidth - menu.offsetWidth)) + "px";
    menu.style.top = Math.max(0, Math.min(this.menuPlace.y, clientHeight - menu.offsetHeight)) + "px";
  }

  /** False when none was open. */
  closeMenus() {
    const wasOpen = Boolean(this.parts.menu?.element || this.parts.settings?.element);
    this.menuPlace = null;
    this.hasSettings = false;
    if (wasOpen) this.showParts(this.state);
    return wasOpen;
  }

  /** A deed of the user on this map, and at once the drawing that comes of it. That it did nothing can be seen. */
  async call(name, ...values) {
    await ask([name, this.place, ...values]);
    await this.draw();
  }

  openMenu(place) {
    if (!this.wanted) return;
    this.closeMenus();
    this.menuPlace = place;
    this.call("OpenContextMenu", ...this.toMap(place));
  }

  /** Pixels of the element to what the map counts in. */
  toMap({ x, y }) {
    return [this.wanted.left + x / this.wanted.scale, this.wanted.top - y / this.wanted.scale];
  }

  /** Shows the map with this point of the plane at this pixel. */
  move([h, v], { x, y }, scale = this.wanted.scale) {
    this.wanted = { left: h - x / scale, top: v + y / scale, scale };
    this.follow();
    this.draw();
  }

  zoom(factor, place = { x: (this.element.clientWidth - TOOLS) / 2, y: this.element.clientHeight / 2 }) {
    if (this.wanted) this.move(this.toMap(place), place, this.wanted.scale * factor);
  }

  /** What the fingers have taken hold of stays below them: one moves the map, two also zoom it. */
  drag() {
    const [first, second] = this.pointers.values();
    if (!second) return this.move(first.held, first);
    const middle = { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 };
    const held = [0, 1].map((axis) => (first.held[axis] + second.held[axis]) / 2);
    const metres = Math.hypot(first.held[0] - second.held[0], first.held[1] - second.held[1]);
    const pixels = Math.max(Math.hypot(first.x - second.x, first.y - second.y), STILL);
    return this.move(held, middle, metres > 0 ? pixels / metres : undefined);
  }

  takeHold() {
    this.pointers.forEach((pointer) => { pointer.held = this.toMap(pointer); });
  }

  listen() {
    const map = this.element;
    const getPlace = (event) => {
      const box = map.getBoundingClientRect();
      return { x: event.clientX - box.left, y: event.clientY - box.top };
    };
    let press = null; // the first finger, as long as this can become a tap
    const endPress = () => { clearTimeout(press?.timer); press = null; };
    const pressLong = () => {
      const { place } = press;
      endPress();
      this.pointers.clear();
      this.openMenu(place);
    };

    map.onpointerdown = (event) => {
      if (event.target.closest("button, .context") || event.button !== 0 || !this.wanted) return;
      const place = getPlace(event);
      endPress();
      const wasOpen = this.closeMenus();
      if (wasOpen) this.call("Pan", 0, 0); // closes it for the program
      if (this.pointers.size === 0 && !wasOpen) {
        press = { place, timer: event.pointerType === "mouse" ? 0 : setTimeout(pressLong, LONG_PRESS) };
      }
      if (this.pointers.size < 2) this.pointers.set(event.pointerId, { ...place });
      this.takeHold();
      map.setPointerCapture(event.pointerId);
    };
    map.onpointermove = (event) => {
      const pointer = this.pointers.get(event.pointerId);
      if (!pointer) return;
      Object.assign(pointer, getPlace(event));
      if (press && Math.hypot(pointer.x - press.place.x, pointer.y - press.place.y) <= STILL) return;
      endPress();
      this.drag();
    };
    map.onpointerup = (event) => {
      if (!this.pointers.delete(event.pointerId)) return;
      this.takeHold();
      if (press) this.call("Tap", ...this.toMap(press.place));
      endPress();
    };
    map.onpointercancel = (event) => {
      this.pointers.delete(event.pointerId);
      endPress();
    };
    // Some browsers send it while the finger rests, some never.
    map.oncontextmenu = (event) => {
      event.preventDefault();
      if (press) pressLong();
      else if (event.button === 2 && this.pointers.size === 0) this.openMenu(getPlace(event));
    };
    map.onwheel = (event) => {
      event.preventDefault();
      const notches = event.deltaY / (event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 100 : 3);
      this.zoom(1.5 ** -notches, getPlace(event));
    };
    // Arrows alone lead on through the page.
    map.onkeydown = (event) => {
      const { [event.key]: arrow } = event.shiftKey ? ARROWS : {};
      const factor = { "+": 2, "=": 2, "-": 0.5 }[event.key];
      if (!(arrow || factor) || !this.wanted || event.ctrlKey || event.altKey) return;
      event.preventDefault();
      event.stopPropagation();
      if (factor) return this.zoom(factor);
      const [h, v] = [arrow[0] * map.clientWidth * ARROW_STEP, arrow[1] * map.clientHeight * ARROW_STEP];
      this.move(this.toMap({ x: h, y: -v }), { x: 0, y: 0 });
    };
  }
}
