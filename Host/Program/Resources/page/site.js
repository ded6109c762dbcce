// The panel beside the screen: where the simulated instruments look and stand, and what goes wrong with them.
import { element } from "./element.js";
import { activateInstrument, actOnSite, getSite } from "./server.js";

export class SitePanel {
  constructor(panel) {
    this.panel = panel;
  }

  async refresh() {
    if (this.panel.hidden || this.panel.contains(document.activeElement) && document.activeElement.tagName === "SELECT") return;
    const site = await getSite();
    const text = JSON.stringify(site);
    if (text === this.text) return;
    this.text = text;
    this.show(site);
  }

  async act(...calls) {
    this.error = await actOnSite(...calls);
    this.text = "";
    this.refresh();
  }

  async activate(kind) {
    this.error = await activateInstrument(kind);
    this.text = "";
    this.refresh();
  }

  button(text, ...calls) {
    return element("button", { type: "button", onclick: () => this.act(...calls) }, text);
  }

  show(site) {
    const { telescope, rover, connected, active, prisms } = site;
    const gon = (radians) => ((radians * 200) / Math.PI).toFixed(4);
    const at = (place) => `${place.e.toFixed(3)}  ${place.n.toFixed(3)}  ${place.h.toFixed(3)}`;
    const size = this.stepSize ?? 1;
    // One pole carries the antenna and a prism.
    const step = (text, east, north) => {
      const place = [rover.e + east * size, rover.n + north * size, rover.h, 1];
      return this.button(text, ["MoveRover", ...place], ["MovePrism", "Rod", ...place]);
    };
    const chooseStep = (metres) => element("button", {
      type: "button", attributes: { "aria-pressed": metres === size }, onclick: () => { this.stepSize = metres; this.show(site); },
    }, `${metres} m`);
    const plug = (text, sensor, on) =>
      element("button", {
        type: "button", attributes: { "aria-pressed": on }, onclick: () => this.act(["Connect", sensor, !on]),
      }, text + (on ? " on" : " off"));

    const choose = (text, kind) =>
      element("button", { type: "button", attributes: { "aria-pressed": kind === active }, onclick: () => this.activate(kind) }, text);

    this.panel.replaceChildren(
      element("h2", {}, "Measure with"),
      element("div", { className: "row" }, choose("Total station", 2), choose("GNSS", 1)),
      element("h2", {}, "Total station"),
      element("p", { className: "note" }, `Hz ${gon(telescope.bearing)}  V ${gon(telescope.v)} gon, face ${telescope.face}`),
      element("p", {}, "Aim at"),
      element("div", { className: "row" }, ...prisms.map((prism) => this.button(prism.name, ["AimAt", prism.name]))),
      element("p", {}, "Something in the way of"),
      element("div", { className: "row" }, ...prisms.map((prism) =>
        element("button", {
          type: "button", attributes: { "aria-pressed": prism.hidden }, onclick: () => this.act(["HidePrism", prism.name, !prism.hidden]),
        }, prism.name))),
      element("div", { className: "row" }, this.button("Next distance fails", ["Fail", 3]), this.button("Stop at the instrument", ["Interrupt"])),
      element("h2", {}, "GNSS rover and Rod"),
      element("p", { className: "note" }, at(rover)),
      element("p", {}, "Walk"),
      element("div", { className: "row" }, ...[5, 1, 0.1, 0.01].map(chooseStep)),
      element("div", { className: "pad" }, element("span"), step("N", 0, 1), element("span"), step("W", -1, 0), element("span"),
        step("E", 1, 0), element("span"), step("S", 0, -1), element("span")),
      element("div", { className: "row" }, element("button", { type: "button", onclick: () => this.raiseEvent() }, "Event input")),
      element("h2", {}, "Connected"),
      element("div", { className: "row" }, plug("Total station", 2, connected.opt), plug("GNSS", 1, connected.gnss)),
      this.error ? element("p", { className: "error", attributes: { role: "alert" } }, this.error) : null,
    );
  }

  /** At this moment, in GPS weeks and their milliseconds. */
  raiseEvent() {
    const week = 7 * 86400000;
    const leapSeconds = 18;
    const sinceStart = Date.now() - Date.UTC(1980, 0, 6) + leapSeconds * 1000;
    this.events = (this.events ?? 0) + 1;
    this.act(["RaiseEvent", 1, this.events, Math.floor(sinceStart / week), sinceStart % week, 0]);
  }
}
