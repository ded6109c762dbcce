// The site from above. Things are dragged with mouse or finger; the arrow keys and the pad do the fine work.
import { element, svgElement } from "./element.js";
import { getMove } from "./site-things.js";

const REACH = 26; // pixels, of a finger in a glove
const STILL = 5;
const MARGIN = 44;
const RAY = 80; // pixels from the station to the handle of the telescope
const ARROWS = { ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, 1], ArrowDown: [0, -1], PageUp: [0, 0, 1], PageDown: [0, 0, -1] };
const SHAPES = {
  station: "M0-10 9 7H-9Z", rover: "M-8-8H8V8H-8Z", prism: "M0-9 9 0 0 9-9 0Z", spot: "M-6-6 6 6M-6 6 6-6",
};

const round = (value, unit) => Math.round(value / unit) * unit;

export class SitePlan {
  /** @param act sends calls; @param choose tells which thing the card is to show */
  constructor(act, choose) {
    this.act = act;
    this.choose = choose;
    this.pointers = new Map();
    this.svg = svgElement("svg", { tabindex: 0, role: "application", "aria-label": "Plan of the site: the arrow keys move the chosen thing" });
    const tool = (text, title, onclick) => element("button", { type: "button", title, onclick, attributes: { "aria-label": title } }, text);
    this.element = element("div", { className: "plan" }, this.svg, element("div", { className: "tools" },
      tool("+", "Zoom in", () => this.zoom(2)), tool("−", "Zoom out", () => this.zoom(0.5)), tool("⌂", "Show all", () => this.showAll())));
    this.svg.onpointerdown = (event) => this.press(event);
    this.svg.onpointermove = (event) => this.move(event);
    this.svg.onpointerup = this.svg.onpointercancel = (event) => this.release(event);
    this.svg.onkeydown = (event) => this.step(event);
    this.svg.addEventListener("wheel", (event) => { event.preventDefault(); this.zoom(event.deltaY < 0 ? 1.25 : 0.8); }, { passive: false });
    new ResizeObserver(() => this.draw()).observe(this.element);
  }

  /** @param things with those that can be carried; @param chosen the one whose card is open; @param step in its unit */
  show(things, telescope, chosen, step) {
    Object.assign(this, { things, telescope, chosen, stepSize: step });
    this.draw();
  }

  getSize() {
    return { width: this.element.clientWidth, height: this.element.clientHeight };
  }

  showAll() {
    this.view = null;
    this.draw();
  }

  /** The plane's middle, and pixels for a metre. */
  getView() {
    if (this.view) return this.view; // moved or zoomed by hand
    const { width, height } = this.getSize();
    const range = (values) => [Math.min(...values), Math.max(...values)];
    const [west, east] = range(this.things.map(({ e }) => e));
    const [south, north] = range(this.things.map(({ n }) => n));
    const scale = Math.min((width - 2 * MARGIN) / Math.max(east - west, 2), (height - 2 * MARGIN) / Math.max(north - south, 2));
    return { e: (west + east) / 2, n: (south + north) / 2, scale: Math.max(scale, 1e-3) };
  }

  /** Round the thing that is being worked with, if it can be seen. */
  zoom(factor) {
    const view = this.getView();
    if (view.scale * factor > 1e5) return;
    const thing = this.things.find(({ name }) => name === this.chosen);
    const place = thing && this.isSeen(this.toScreen(thing)) ? thing : view;
    this.view = { e: place.e + (view.e - place.e) / factor, n: place.n + (view.n - place.n) / factor, scale: view.scale * factor };
    this.draw();
  }

  isSeen({ x, y }) {
    const { width, height } = this.getSize();
    return x >= 0 && y >= 0 && x <= width && y <= height;
  }

  toScreen({ e, n }) {
    const { width, height } = this.getSize();
    const view = this.getView();
    return { x: width / 2 + (e - view.e) * view.scale, y: height / 2 - (n - view.n) * view.scale };
  }

  getHandle() {
    const { x, y } = this.toScreen(this.things[0]);
    const { bearing } = this.telescope;
    return { x: x + RAY * Math.sin(bearing), y: y - RAY * Math.cos(bearing) };
  }

  draw() {
    const { width, height } = this.getSize();
    if (!this.things || width === 0) return;
    const station = this.toScreen(this.things[0]);
    const handle = this.getHandle();
    const far = 50;
    const ray = svgElement("line", { class: "ray", x1: station.x, y1: station.y,
      x2: station.x + (handle.x - station.x) * far, y2: station.y + (handle.y - station.y) * far });
    const grip = svgElement("circle", { class: "grip", cx: handle.x, cy: handle.y, r: 8, "data-thing": "telescope" });
    if (this.chosen === "telescope") grip.classList.add("chosen");
    const drawn = this.things.map((thing) => this.drawThing(thing)).reverse(); // the first ones lie on top
    this.svg.replaceChildren(ray, grip, ...drawn, ...this.drawNames(), ...this.drawScale(height));
  }

  /** Beside their things, where there is room; the chosen one's always. */
  drawNames() {
    const symbol = 18;
    const taken = this.things.map((thing) => this.toScreen(thing)).map(({ x, y }) => ({ x: x - symbol / 2, y: y + 5, width: symbol }));
    const plan = this.getSize();
    const isFree = (box) => box.x > 0 && box.x + box.width < plan.width && taken.every((other) => box.x + box.width < other.x || other.x + other.width < box.x || Math.abs(box.y - other.y) > 14);
    const isChosen = ({ name }) => name === this.chosen;
    return [...this.things].sort((a, b) => isChosen(b) - isChosen(a)).flatMap((thing) => {
      if (thing.kind === "spot" && !isChosen(thing)) return [];
      const text = thing.kind === "station" ? thing.id || "Station" : thing.title;
      const width = text.length * 8;
      const { x, y } = this.toScreen(thing);
      const places = [[12, -6], [12, 18], [-12 - width, -6], [-12 - width, 18]].map(([right, down]) => ({ x: x + right, y: y + down, width }));
      const box = places.find(isFree) ?? (isChosen(thing) && places[0]);
      if (!box) return [];
      taken.push(box);
      const label = svgElement("text", { x: box.x < x ? x - 12 : box.x, y: box.y, "text-anchor": box.x < x ? "end" : "start" }, text);
      label.classList.toggle("chosen", isChosen(thing));
      return [label];
    });
  }

  drawThing(thing) {
    const { x, y } = this.toScreen(thing);
    const group = svgElement("g", { class: `thing ${thing.kind}`, "data-thing": thing.name, transform: `translate(${x} ${y})` });
    group.classList.toggle("chosen", thing.name === this.chosen);
    group.classList.toggle("hidden", Boolean(thing.hidden));
    group.append(svgElement("path", { d: SHAPES[thing.kind] }));
    return group;
  }

  /** The longest round length that fits. */
  drawScale(height) {
    const { scale } = this.getView();
    const longest = 90 / scale;
    const power = 10 ** Math.floor(Math.log10(longest));
    const length = [5, 2, 1].map((factor) => factor * power).find((metres) => metres <= longest);
    const text = length >= 1 ? `${length} m` : length >= 0.01 ? `${Math.round(length * 100)} cm` : `${Math.round(length * 1e4) / 10} mm`;
    return [
      svgElement("path", { class: "scale", d: `M10 ${height - 16}v6h${length * scale}v-6` }),
      svgElement("text", { class: "scale", x: 14, y: height - 15 }, text),
    ];
  }

  /** What lies under the finger, nearest first. */
  findAt({ x, y }) {
    const places = [...this.things.map((thing) => ({ name: thing.name, ...this.toScreen(thing) })), { name: "telescope", ...this.getHandle() }];
    return places.map((place) => ({ name: place.name, away: Math.hypot(place.x - x, place.y - y) }))
      .filter(({ away }) => away < REACH).sort((a, b) => a.away - b.away).map(({ name }) => name);
  }

  getPoint(event) {
    const box = this.svg.getBoundingClientRect();
    return { x: event.clientX - box.x, y: event.clientY - box.y };
  }

  press(event) {
    this.svg.setPointerCapture(event.pointerId);
    const point = this.getPoint(event);
    this.pointers.set(event.pointerId, point);
    if (this.pointers.size > 1) {
      this.drag = null;
      return;
    }
    const under = this.findAt(point);
    // In a crowd the chosen one is dragged; a tap chooses the next.
    const name = under.includes(this.chosen) ? this.chosen : under[0];
    const thing = this.things.find((one) => one.name === name);
    this.drag = { name, under, start: point, view: this.getView(), from: thing && { ...thing }, sent: thing && { e: thing.e, n: thing.n } };
  }

  move(event) {
    if (!this.pointers.has(event.pointerId)) return;
    const before = this.getSpread();
    const point = this.getPoint(event);
    this.pointers.set(event.pointerId, point);
    if (this.pointers.size === 2) {
      if (before > 0) this.zoom(this.getSpread() / before);
      return;
    }
    const { drag } = this;
    if (!drag || (!drag.isMoving && Math.hypot(point.x - drag.start.x, point.y - drag.start.y) < STILL)) return;
    if (!drag.isMoving && drag.name) this.choose(drag.name);
    drag.isMoving = true;
    this.view ??= drag.view; // it would change with what is dragged
    const { scale } = drag.view;
    const east = (point.x - drag.start.x) / scale;
    const north = (drag.start.y - point.y) / scale;
    if (drag.name) {
      const unit = scale > 200 ? 0.001 : 0.01;
      drag.wanted = drag.name === "telescope" ? point : { e: round(drag.from.e + east, unit), n: round(drag.from.n + north, unit) };
      this.send();
    } else {
      this.view = { ...drag.view, e: drag.view.e - east, n: drag.view.n - north };
      this.draw();
    }
  }

  getSpread() {
    const [a, b] = [...this.pointers.values()];
    return b ? Math.hypot(a.x - b.x, a.y - b.y) : 0;
  }

  release(event) {
    this.pointers.delete(event.pointerId);
    const { drag } = this;
    if (!drag || drag.isMoving || event.type === "pointercancel") return;
    const { under } = drag;
    if (under.length > 0) this.choose(under[(under.indexOf(this.chosen) + 1) % under.length]);
  }

  /** One request at a time: what the finger has done meanwhile is in the next. */
  async send() {
    const { drag } = this;
    if (drag.isSending) return;
    drag.isSending = true;
    while (drag.wanted) {
      const { wanted } = drag;
      drag.wanted = null;
      await this.act(drag.name === "telescope" ? this.getAim(wanted) : this.getCarry(drag, wanted));
    }
    drag.isSending = false;
  }

  getAim({ x, y }) {
    const station = this.toScreen(this.things[0]);
    const { v, face } = this.telescope;
    const bearing = Math.atan2(x - station.x, station.y - y);
    return face === 2 ? ["Aim", bearing + Math.PI, 2 * Math.PI - v] : ["Aim", bearing, v];
  }

  getCarry(drag, wanted) {
    const { sent } = drag;
    drag.sent = wanted;
    return ["Carry", drag.name, wanted.e - sent.e, wanted.n - sent.n];
  }

  step(event) {
    const direction = ARROWS[event.key];
    if (!direction) return;
    event.preventDefault();
    this.act(getMove({ name: this.chosen }, ...direction.map((part) => part * this.stepSize)));
  }
}
