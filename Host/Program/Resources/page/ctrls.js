// The controls of a screen, one element for each.
import { element } from "./element.js";
import { isOpen, line, makeChoice, makeEntry, makeSlider, makeTick } from "./lines.js";
import { makeList, makeLongChoice } from "./lists.js";
import { MapView } from "./map.js";
import { arrange, morph } from "./morph.js";
import { getPictureUrl, send } from "./server.js";
import { getDraft } from "./typed.js";

const SLIDER = 22;

/** The drawing is a module of the application: draw(element, properties, set) is called at each change. */
function makeDrawing(ctrl) {
  const made = element("div", { className: "drawing", attributes: { role: "img", "aria-label": ctrl.label || "Drawing" } });
  const set = (name, value) => send(["Property", ctrl.handle, ctrl.propertyNumbers[name], value]);
  made.view = {
    change: ({ address, properties }) => import(address.replace(/\.qml$/, ".js"))
      .then((drawing) => drawing.draw(made, properties, set))
      .catch(() => made.replaceChildren("This drawing is missing: " + address)),
  };
  made.view.change(ctrl);
  return made;
}

const makers = {
  EditValueCtrl: (ctrl, act) => (ctrl.kind === SLIDER ? makeSlider : makeEntry)(ctrl, act),
  EditStringCtrl: makeEntry,
  ComboBoxCtrl: makeChoice,
  ComboBoxDynCtrl: makeLongChoice,
  CheckBoxCtrl: makeTick,
  RadioButtonCtrl: makeTick,
  ListDynCtrl: makeList,
  ListMultiColCtrl: makeList,
  DeclarativeCtrl: makeDrawing,
  TextCtrl: (ctrl) => element("div", { className: "line text-only" }, element("div", { className: "label" },
    ctrl.icon ? element("img", { src: getPictureUrl(ctrl.icon), alt: "" }) : null, ctrl.text)),
  ImageCtrl: (ctrl) =>
    ctrl.address ? element("img", { className: "picture", src: getPictureUrl(ctrl.address), alt: ctrl.label }) : element("div"),
  GeospatialViewCtrl: (ctrl, act) => new MapView(ctrl, act).element,
};

const endsBlock = (ctrl, next) => (ctrl.blocks ?? []).some((block) => !(next?.blocks ?? []).includes(block));

/** What was typed has been taken and changed by the program, here back into what it had sent before. */
const isLeftOver = (element, ctrl) => {
  const field = element.querySelector(`input.entry[data-handle="${ctrl.handle}"]`);
  return field !== null && ctrl.text !== undefined && !getDraft(ctrl.handle) && field.value !== ctrl.text;
};

/** A value that takes a second row now and then must not move the fields below it up and down: its line stays high. */
const highest = new WeakMap();
const lineKeeper = new ResizeObserver((lines) => {
  for (const { target } of lines) {
    const { offsetWidth: width, offsetHeight: height } = target;
    const before = highest.get(target);
    if (before?.width !== width) target.style.minHeight = "";
    else if (height < before.height) target.style.minHeight = before.height + "px";
    highest.set(target, { width, height: before?.width === width ? Math.max(height, before.height) : target.offsetHeight });
  }
});

const ROOM = 96; // pixels: for the field with the cursor, and what stands beside it

const findRow = (list, means) => [...list.querySelectorAll(".row")].find((row) => row.dataset.means === means);

/** Shows the controls. Each keeps its element as long as it is on the screen, and only what has changed is drawn anew. */
export class CtrlsView {
  constructor(parent, act) {
    this.parent = parent;
    this.act = act;
    this.shown = new Map();
    this.answers = element("div", { className: "results" });
    // A phone is turned, or its keyboard opens.
    const observer = new ResizeObserver(() => {
      this.keepAnswers();
      parent.querySelector(":focus")?.scrollIntoView({ block: "nearest" });
    });
    observer.observe(parent.parentElement);
    observer.observe(this.answers);
  }

  show(screen, page) {
    const ctrls = screen.ctrls.filter((ctrl) => ctrl.visible);
    const shown = new Map();
    ctrls.forEach((ctrl, index) => {
      const one = this.draw(ctrl, page);
      one.element.classList.toggle("focus", ctrl.focus && isOpen(ctrl));
      one.element.classList.toggle("block-end", endsBlock(ctrl, ctrls[index + 1]));
      // The map can have a million points: drawn while they are added, it would hold up what it waits for.
      if (!screen.progress) one.element.view?.update?.(ctrl.revision);
      if (one.element.matches(".fixed")) lineKeeper.observe(one.element);
      shown.set(ctrl.handle, one);
    });
    this.shown = shown;
    const elements = [...shown.values()].map((one) => one.element);
    const answers = elements.filter((each) => each.matches(".line.answer"));
    arrange(this.answers, answers);
    arrange(this.parent, elements.flatMap((each) => (each === answers[0] ? this.answers : answers.includes(each) ? [] : each)));
    this.keepAnswers();
  }

  /** On a low screen they stay in sight above the keys, and fields stop above them. */
  keepAnswers() {
    const { parentElement: screen } = this.parent;
    const height = this.answers.offsetHeight;
    const isKept = screen.clientHeight >= height + ROOM;
    this.answers.classList.toggle("kept", isKept);
    screen.style.scrollPaddingBottom = isKept ? height + "px" : "";
  }

  draw(ctrl, page) {
    const { focus, revision, ...lasting } = ctrl;
    const state = JSON.stringify([lasting, getDraft(ctrl.handle), ctrl.rows && page.first]);
    const before = this.shown.get(ctrl.handle);
    if (before?.state === state && !isLeftOver(before.element, ctrl)) return before;
    if (before?.element.view?.change) {
      before.element.view.change(ctrl);
      return { state, element: before.element };
    }
    const make = makers[ctrl.class] ?? (() => line(ctrl, element("output", {}, ctrl.text ?? "")));
    const made = make(ctrl, this.act, page);
    if (!before) return { state, element: made };
    const row = before.element.querySelector(".row:focus");
    const { means } = row?.dataset ?? {};
    const drawn = morph(before.element, made);
    if (row && !drawn.querySelector(".row")) drawn.querySelector("button")?.focus(); // the list has closed
    // The cursor goes with its row when others come or go above it: keys work where it stands.
    else if (row && row.dataset.means !== means) findRow(drawn, means)?.focus();
    return { state, element: drawn };
  }
}
