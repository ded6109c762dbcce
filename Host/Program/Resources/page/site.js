// The panel beside the screen: the simulated site from above, and what can happen to whatever is chosen there.
import { element } from "./element.js";
import { morphChildren } from "./morph.js";
import { activateInstrument, actOnSite, getSite, letTimePass, restartInstrument, setController, startOffice } from "./server.js";
import { LineView } from "./site-line.js";
import { SitePlan } from "./site-plan.js";
import { GONS, METRES, describe, getMove, getThings } from "./site-things.js";

const SWITCHES = { sdCard: "SD card", usbStick: "USB stick", codePage: "Code page", quickCodes: "Quick codes" };
const TIMES = [["An hour", 3600], ["A day", 86400], ["A week", 7 * 86400]];

const button = (text, onclick, isOn) =>
  element("button", { type: "button", onclick, attributes: isOn === undefined ? {} : { "aria-pressed": isOn } }, text);
const row = (...children) => element("div", { className: "row" }, ...children);
const heading = (text) => element("h2", {}, text);
const note = (text) => (text ? element("p", { className: "note" }, text) : null);
const choice = (label, options, onchange) =>
  element("select", { onchange, attributes: { "aria-label": label } },
    element("option", { value: "" }, label), ...options.map(([value, text]) => element("option", { value }, text)));

export class SitePanel {
  constructor(panel) {
    this.panel = panel;
    this.chosen = "rover";
    this.steps = { metres: 1, gons: 1 };
    this.plan = new SitePlan((...calls) => this.act(...calls), (name) => this.choose(name));
    this.card = element("div", { className: "card" });
    this.rest = element("div", {});
    this.line = new LineView();
    panel.append(this.plan.element, this.card, this.rest, this.line.element);
    this.events = 0;
    this.scenes = {};
    this.readScenes();
  }

  /** What somebody may want to try an application on, each a list of calls. */
  async readScenes() {
    const read = async (address) => (await fetch(address)).json();
    const first = await read("/resources/program/sample-instruments.json");
    this.scenes = { "The site as it was at first": [["RemovePrisms"], ...first], ...await read("site-scenes.json") };
  }

  async refresh() {
    if (this.panel.hidden) return;
    const site = await getSite().catch(() => null); // the program may be starting again
    if (site === null) return;
    this.site = site;
    this.show();
    this.line.refresh(site.line);
  }

  async run(request) {
    this.error = await request;
    await this.refresh();
  }
  act = (...calls) => this.run(actOnSite(...calls));

  choose(name) {
    this.chosen = name;
    this.show();
    const names = this.card.querySelector(".names");
    const own = names.querySelector("[aria-pressed=true]");
    if (own) names.scrollLeft = own.offsetLeft - names.offsetLeft - 60;
  }

  async build(name) {
    await this.act(...this.scenes[name]);
    this.plan.showAll();
  }

  show() {
    const { site } = this;
    // On small screens it lies over the controller, but for the header with the button that closes it.
    this.panel.style.setProperty("--top", document.querySelector("#controller > header").offsetHeight + "px");
    const things = getThings(site);
    if (this.chosen !== "telescope" && !things.some(({ name }) => name === this.chosen)) this.chosen = "rover";
    const thing = things.find(({ name }) => name === this.chosen) ?? { name: "telescope", title: "Telescope", kind: "telescope" };
    const unit = thing.kind === "telescope" ? "gons" : "metres";
    this.plan.show(things, site.telescope, this.chosen, this.steps[unit]);
    morphChildren(this.card, this.getCard(things, thing, unit).filter(Boolean));
    morphChildren(this.rest, this.getRest().filter(Boolean));
  }

  getCard(things, thing, unit) {
    const { notes, actions, aims, inputs } = describe(this.site, thing, { raiseEvent: () => this.raiseEvent(), restart: () => this.run(restartInstrument()) });
    const press = ({ text, calls, run, isOn }) => button(text, run ?? (() => calls.length > 0 && this.act(...calls)), isOn);
    const own = new Set((thing.parts ?? [thing]).map(({ name }) => name));
    const others = [...things.slice(0, 2), ...this.site.prisms].filter(({ name }) => !own.has(name));
    return [
      element("div", { className: "names" }, ...[...things, { name: "telescope", title: "Telescope" }]
        .filter(({ kind }) => kind !== "spot").map(({ name, title }) => button(title, () => this.choose(name), name === thing.name))),
      heading(thing.title),
      ...notes.map(note),
      this.error ? element("p", { className: "error", attributes: { role: "alert" } }, this.error) : null,
      this.getPad(thing, unit),
      unit === "metres" ? row(choice("Carry it to…", others.map(({ name, title }) => [name, title ?? name]), ({ target }) => {
        const to = others.find(({ name }) => name === target.value);
        target.value = "";
        if (to) this.act(["Carry", thing.name, to.e - thing.e, to.n - thing.n, to.h - thing.h]);
      })) : null,
      aims ? element("p", {}, "Aim at") : null,
      aims ? row(...aims.map(press)) : null,
      row(...actions.map(press)),
      ...(inputs ?? []).map(({ text, unit: metres, value, call }) => element("label", { className: "row" }, text,
        element("input", { type: "number", step: "any", value, onchange: ({ target }) => this.act(call(Number(target.value))) }), metres)),
    ];
  }

  /** Keys round a middle, as on the ground: what is ahead is up. */
  getPad(thing, unit) {
    const size = this.steps[unit];
    const step = (text, ...direction) => button(text, () => this.act(getMove(thing, ...direction.map((part) => part * size))));
    const isTelescope = unit === "gons";
    const [ahead, left, right, back] = isTelescope ? ["Up", "Left", "Right", "Down"] : ["N", "W", "E", "S"];
    const gap = () => element("span");
    const name = (value) => (isTelescope ? `${value} gon` : { 10: "10 m", 1: "1 m", 0.1: "10 cm", 0.01: "1 cm", 0.001: "1 mm" }[value]);
    return element("div", { className: "moves" },
      element("div", { className: "steps" }, ...(isTelescope ? GONS : METRES).map((value) =>
        button(name(value), () => { this.steps[unit] = value; this.show(); }, value === size))),
      element("div", { className: "pad" }, gap(), step(ahead, 0, 1), gap(), isTelescope ? gap() : step("Up", 0, 0, 1),
        step(left, -1, 0), gap(), step(right, 1, 0), gap(), gap(), step(back, 0, -1), gap(), isTelescope ? gap() : step("Down", 0, 0, -1)));
  }

  getRest() {
    const { active, connected, clock, passing, controller } = this.site;
    const measure = (text, kind) => button(text, () => this.run(activateInstrument(kind)), kind === active);
    const plug = (text, sensor, isOn) => button(text, () => this.act(["Connect", sensor, !isOn]), isOn);
    return [
      heading("Measure with"), row(measure("Total station", 2), measure("GNSS", 1)),
      element("p", {}, "Connected"), row(plug("Total station", 2, connected.opt), plug("GNSS", 1, connected.gnss)),
      heading("Controller"), row(...Object.entries(SWITCHES).map(([name, text]) =>
        button(text, () => this.run(setController({ [name]: !controller[name] })), controller[name]))),
      heading("Let time pass"), note(passing ? "Time is passing…" : new Date(clock).toLocaleString()),
      row(...TIMES.map(([text, seconds]) => button(text, () => this.run(letTimePass(seconds))))),
      heading("Office program"), row(button("Start", () => this.run(startOffice())),
        element("a", { href: "http://127.0.0.1:40051/", target: "_blank" }, "Its page")),
      heading("Put on the site"),
      row(choice("Choose…", Object.keys(this.scenes).map((name) => [name, name]), ({ target }) => {
        const { value } = target;
        target.value = "";
        if (value) this.build(value);
      })),
    ];
  }

  /** At this moment, in GPS weeks and their milliseconds. */
  raiseEvent() {
    const week = 7 * 86400000;
    const leapSeconds = 18;
    const sinceStart = this.site.clock - Date.UTC(1980, 0, 6) + leapSeconds * 1000;
    this.events += 1;
    this.act(["RaiseEvent", 1, this.events, Math.floor(sinceStart / week), sinceStart % week, 0]);
  }
}
