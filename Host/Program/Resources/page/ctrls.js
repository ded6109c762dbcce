// One element for each control of the screen.
import { element } from "./element.js";
import { getPictureUrl } from "./server.js";
import { MapView } from "./map.js";

const READ_WRITE = 3;
const isOpen = (ctrl) => ctrl.state === undefined || ctrl.state === READ_WRITE;

/** What the user has typed and not handed over yet, as the call that does it. */
export function takeTyped() {
  const field = document.querySelector("input.entry[data-typed]");
  if (field === null) return null;
  delete field.dataset.typed;
  return ["Enter", field.dataset.place, field.value];
}

function line(ctrl, ...value) {
  const label = element("div", { className: "label", id: "label" + ctrl.place }, ctrl.label || "");
  const unit = ctrl.unit ? element("span", { className: "unit" }, ctrl.unit) : null;
  return element(
    "div",
    { className: "line" + (isOpen(ctrl) ? "" : " fixed") + (ctrl.state === 0 ? " disabled" : "") },
    label,
    element("div", { className: "value" }, ...value, unit),
  );
}

const named = (ctrl) => ({ "aria-label": ctrl.label || "Value" });

function picker(ctrl, act, call = "Open") {
  return element("button", {
    type: "button", className: "picker", textContent: "▾", attributes: { "aria-label": "Choose " + ctrl.label },
    onclick: () => act([call, ctrl.place]),
  });
}

function makeEntry(ctrl, act) {
  if (!isOpen(ctrl)) return line(ctrl, element("output", {}, ctrl.masked ? "••••" : ctrl.text));
  const field = element("input", {
    className: "entry", type: ctrl.masked ? "password" : "text", value: ctrl.text ?? "", autocomplete: "off", spellcheck: false,
    inputMode: ctrl.class === "EditValueCtrl" ? "decimal" : "text",
    attributes: { ...named(ctrl), "data-place": ctrl.place },
    oninput: () => (field.dataset.typed = "1"),
    onfocus: () => { field.select(); if (!ctrl.focus) act(["Focus", ctrl.place]); },
    onblur: () => { const typed = field.dataset.typed && takeTyped(); if (typed) act(typed); },
    onkeydown: (event) => {
      if (event.key !== "Enter") return;
      event.preventDefault();
      event.stopPropagation();
      const fields = [...document.querySelectorAll("#ctrls .entry, #ctrls input, #ctrls .picker")];
      (fields[fields.indexOf(field) + 1] ?? field).focus();
      const typed = takeTyped();
      if (typed) act(typed);
    },
  });
  return line(ctrl, field, ctrl.hasList ? picker(ctrl, act) : null);
}

/** A colour is seen, not read. */
const showText = (text) => (/^#[0-9a-f]{6}$/i.test(text)
  ? element("span", { className: "swatch", style: `background: ${text}`, attributes: { role: "img", "aria-label": text } })
  : text);

/** A full page of choices: easier to hit with a glove than a list that drops down. */
function openChoices(title, items, selected, choose) {
  const close = () => page.remove();
  const page = element(
    "div", { className: "choices", attributes: { role: "dialog", "aria-label": title } },
    element("header", {}, element("button", { type: "button", onclick: close }, "✕"), element("h1", {}, title)),
    element("ul", { className: "menu" }, ...items.map((item) =>
      element("li", {}, element("button", {
        type: "button", className: item.id === selected ? "selected" : "", onclick: () => { close(); choose(item.id); },
      }, showText(item.text))))),
  );
  page.onkeydown = (event) => { if (event.key === "Escape") { event.stopPropagation(); close(); } };
  document.querySelector("#controller").append(page);
  (page.querySelector(".selected") ?? page.querySelector(".menu button, header button")).focus();
}

function makeChoice(ctrl, act) {
  if (!isOpen(ctrl)) return line(ctrl, element("output", {}, showText(ctrl.text)));
  return line(ctrl, element("button", {
    type: "button", className: "entry", attributes: named(ctrl),
    onclick: () => openChoices(ctrl.label, ctrl.items, ctrl.value, (id) => act(["Choose", ctrl.place, id])),
  }, showText(ctrl.text), " ▾"));
}

function makeLongChoice(ctrl, act, page) {
  if (!isOpen(ctrl)) return line(ctrl, element("output", {}, ctrl.text));
  const made = line(ctrl, element("button", {
    type: "button", className: "entry", textContent: (ctrl.text || " ") + " ▾", attributes: named(ctrl),
    onclick: () => act(["Open", ctrl.place]),
  }));
  if (!ctrl.open) return made;
  const rows = [...noneOf(ctrl, page), ...ctrl.rows.map((row) => ({ id: row.row, text: row.text }))];
  const list = element("div", { className: "list" }, element("table", {}, element("tbody", {}, ...rows.map((row) =>
    element("tr", { onclick: () => act(["Choose", ctrl.place, row.id]) }, element("td", {}, row.text))))),
    pager(ctrl, page));
  return element("div", {}, made, list);
}

/** The entry for choosing none, on the first page of a list. */
const NONE = "-----";
const noneOf = (ctrl, page) => (ctrl.offersNone && page.first === 0 ? [{ id: NONE, text: NONE }] : []);

function pager(ctrl, page) {
  if (ctrl.rowCount <= page.rows && page.first === 0) return null;
  const last = Math.min(page.first + page.rows, ctrl.rowCount);
  const turn = (rows) => () => page.turnTo(Math.max(0, page.first + rows));
  return element(
    "div", { className: "pager" },
    element("button", { type: "button", disabled: page.first === 0, onclick: turn(-page.rows) }, "▲"),
    element("button", { type: "button", disabled: last === ctrl.rowCount, onclick: turn(page.rows) }, "▼"),
    `${page.first + 1} to ${last} of ${ctrl.rowCount}`,
  );
}

function makeList(ctrl, act, page) {
  const getIcon = (address) =>
    address ? element("img", { src: getPictureUrl(address), alt: "", width: 24, height: 24 }) : null;
  const rows = ctrl.rows.map((row) =>
    element(
      "tr",
      {
        className: row.row === ctrl.selected ? "selected" : "", attributes: { "aria-selected": row.row === ctrl.selected },
        onclick: () => act([ctrl.marking ? "Mark" : "Choose", ctrl.place, row.row]),
        ondblclick: () => act(["Confirm", ctrl.place, row.row]),
      },
      ctrl.marking || row.marked ? element("td", {}, row.marked ? "☑" : "☐") : null,
      ...row.cells.map((cell, index) => element("td", {}, index === 0 ? getIcon(row.icon) : null, cell)),
    ));
  for (const none of noneOf(ctrl, page)) {
    rows.unshift(element("tr", { className: ctrl.selected < 0 ? "selected" : "", onclick: () => act(["Choose", ctrl.place, none.id]) },
      element("td", { colSpan: ctrl.columns.length }, none.text)));
  }
  const head = element("tr", {}, ctrl.rows.some((row) => ctrl.marking || row.marked) ? element("th") : null,
    ...ctrl.columns.map((column) => element("th", {}, column.title)));
  const toggle = ctrl.viewCount > 1
    ? element("button", { type: "button", className: "picker", onclick: () => act(["Toggle", ctrl.place]) }, "More columns")
    : null;
  return element(
    "div", { className: "list" },
    element("table", {}, element("thead", {}, head), element("tbody", {}, ...rows)),
    rows.length === 0 ? element("p", { className: "empty" }, "The list is empty.") : null,
    toggle, pager(ctrl, page),
  );
}

function makeTick(ctrl, act) {
  const isRadio = ctrl.class === "RadioButtonCtrl";
  const box = element("input", {
    type: isRadio ? "radio" : "checkbox", checked: isRadio ? ctrl.selected : ctrl.value, disabled: !isOpen(ctrl),
    attributes: named(ctrl),
  });
  const made = line(ctrl, box);
  // The whole line, for a wet glove.
  if (isOpen(ctrl)) made.onclick = (event) => { event.preventDefault(); act(["Toggle", ctrl.place]); };
  return made;
}

function makeSlider(ctrl, act) {
  return line(ctrl, element("input", {
    type: "range", min: ctrl.min ?? 0, max: ctrl.max ?? 100, value: ctrl.value, disabled: !isOpen(ctrl), attributes: named(ctrl),
    onchange: (event) => act(["Level", ctrl.place, event.target.value]),
  }), element("output", {}, ctrl.text));
}

/** The drawing is a module of the application: draw(element, properties, set) is called at each change. */
function makeDrawing(ctrl, act) {
  const made = element("div", { className: "drawing", attributes: { role: "img", "aria-label": ctrl.label || "Drawing" } });
  const set = (name, value) => act(["Property", ctrl.place, ctrl.propertyNumbers[name], value]);
  import(ctrl.address.replace(/\.qml$/, ".js"))
    .then((drawing) => drawing.draw(made, ctrl.properties, set))
    .catch(() => made.replaceChildren("This drawing is missing: " + ctrl.address));
  return made;
}

const makers = {
  EditValueCtrl: (ctrl, act) => (ctrl.kind === 22 ? makeSlider : makeEntry)(ctrl, act),
  EditStringCtrl: makeEntry,
  ComboBoxCtrl: makeChoice,
  ComboBoxDynCtrl: makeLongChoice,
  CheckBoxCtrl: makeTick,
  RadioButtonCtrl: makeTick,
  ListDynCtrl: makeList,
  ListMultiColCtrl: makeList,
  DeclarativeCtrl: makeDrawing,
  TextCtrl: (ctrl) => element("div", { className: "line text-only" }, element("div", { className: "label" }, ctrl.text)),
  ImageCtrl: (ctrl) =>
    ctrl.address ? element("img", { className: "picture", src: getPictureUrl(ctrl.address), alt: ctrl.label }) : element("div"),
  GeospatialViewCtrl: (ctrl, act) => new MapView(ctrl, act).element,
};

/** Shows the controls; those that did not change keep their element, and with it the focus and what is being typed. */
export class CtrlsView {
  constructor(parent, act) {
    this.parent = parent;
    this.act = act;
    this.shown = [];
  }

  show(screen, page) {
    const ctrls = screen.ctrls.filter((ctrl) => ctrl.visible);
    const lastOfBlock = (ctrl, next) => (ctrl.blocks ?? []).some((block) => !(next?.blocks ?? []).includes(block));
    const shown = ctrls.map((ctrl, index) => {
      const { focus, revision, ...lasting } = ctrl;
      const key = JSON.stringify([screen.application, screen.title, lasting, ctrl.rows ? page.first : 0]);
      const kept = this.shown.find((other) => other.key === key);
      const made = kept?.element ?? makers[ctrl.class]?.(ctrl, this.act, page) ?? line(ctrl, element("output", {}, ctrl.text ?? ""));
      made.classList.toggle("focus", ctrl.focus);
      made.classList.toggle("block-end", lastOfBlock(ctrl, ctrls[index + 1]));
      made.view?.update(revision);
      return { key, element: made, place: ctrl.place };
    });
    this.replace(shown);
  }

  replace(shown) {
    const active = document.activeElement;
    const hadFocus = this.shown.find((other) => other.element.contains(active));
    const typed = active?.dataset?.typed ? active.value : null;
    const isSame = shown.length === this.shown.length && shown.every((one, i) => one.element === this.shown[i].element);
    this.shown = shown;
    if (isSame) return;
    this.parent.replaceChildren(...shown.map((one) => one.element));
    const next = hadFocus && shown.find((one) => one.place === hadFocus.place)?.element;
    if (!next) return;
    const field = next.contains(active) ? active : next.querySelector("input, button");
    field?.focus();
    if (typed !== null && field?.classList.contains("entry")) {
      field.value = typed;
      field.dataset.typed = "1";
    }
  }
}
