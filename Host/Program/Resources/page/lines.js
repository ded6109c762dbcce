// Lines with a label and a value: one element for each kind of input.
import { element } from "./element.js";
import { openChoices } from "./choices.js";
import { pressed } from "./press.js";
import { drop, getDraft, type } from "./typed.js";

const READ_WRITE = 3;
const TIME_OF_DAY = 6;
const LENGTHS_AND_ANGLES = [8, 9, 11, 14, 15, 16];
const SHORTEST_ANSWER = 8; // as long as -123.456, so that digits don't grow and shrink while it is measured
// The number pad of these has no minus.
const isPadPoor = /iPhone|iPad/.test(navigator.userAgent);
export const isOpen = (ctrl) => ctrl.state === undefined || ctrl.state === READ_WRITE;
export const named = (ctrl) => ({ "aria-label": ctrl.label || "Value" });
/** For buttons: only fields are read out with what stands in them. */
export const namedWithValue = (ctrl) => ({ "aria-label": `${ctrl.label || "Value"}: ${ctrl.text || "none"}` });

export function line(ctrl, ...value) {
  const isFixed = !isOpen(ctrl);
  const looks = { fixed: isFixed, disabled: ctrl.state === 0, beyond: ctrl.beyond, answer: isFixed && ctrl.answer };
  const made = element(
    "div",
    { className: ["line", ...Object.keys(looks).filter((look) => looks[look])].join(" ") },
    element("div", { className: "label" }, ctrl.label || ""),
    element("div", { className: "value", attributes: ctrl.beyond ? { role: "group", "aria-label": "Beyond its limit" } : {} },
      ...value, ctrl.unit ? element("span", { className: "unit" }, ctrl.unit) : null),
  );
  if (looks.answer) made.style.setProperty("--length", Math.max(ctrl.text?.length ?? 0, SHORTEST_ANSWER));
  return made;
}

let entered = null;

/** A mouse would set the cursor after all handlers are done, and what is typed next would be added to the old text. */
function keepSelection(event) {
  const field = event.target;
  const isWhole = field.selectionStart === 0 && field.selectionEnd === field.value.length;
  const isTouch = event.sourceCapabilities?.firesTouchEvents; // has to open its keyboard
  if (entered === field && field === document.activeElement && isWhole && !isTouch) event.preventDefault();
}

/** Number pads have neither the colon of times nor the marks of inches and seconds, which name no unit beside them. */
const needsMarks = (ctrl) => ctrl.kind === TIME_OF_DAY || (LENGTHS_AND_ANGLES.includes(ctrl.kind) && !ctrl.unit);
const getPad = (ctrl) =>
  (ctrl.class === "EditValueCtrl" && !needsMarks(ctrl) && !(isPadPoor && !(ctrl.min >= 0)) ? "decimal" : "text");

/** A text field. What stands in it is what was typed, until the program has taken it. */
export function makeField(ctrl) {
  const draft = getDraft(ctrl.handle);
  return [
    element("input", {
      className: "entry", type: ctrl.masked ? "password" : "text", value: draft?.text ?? ctrl.text ?? "",
      autocomplete: "off", autocapitalize: "off", spellcheck: false, inputMode: getPad(ctrl),
      placeholder: ctrl.masked && !ctrl.empty ? "••••" : "",
      attributes: { ...named(ctrl), autocorrect: "off", "data-handle": ctrl.handle, ...(draft?.refusal ? { "aria-invalid": true } : {}) },
      oninput: ({ target }) => type(ctrl.handle, target.value),
      onfocus: ({ target }) => { target.select(); entered = target; },
      // The first press into a field replaces its text, the second one sets the cursor.
      onmousedown: keepSelection,
      onclick: ({ target }) => { if (entered === target && target.selectionStart === target.selectionEnd) target.select(); entered = null; },
    }),
    draft?.refusal
      ? element("button", { type: "button", className: "undo", title: "Put the old value back", ...pressed(() => drop(ctrl.handle)) }, "↶")
      : null,
    draft?.refusal ? element("p", { className: "why", attributes: { role: "alert" } }, draft.refusal) : null,
  ];
}

export const makePicker = (ctrl, act) => element("button", {
  type: "button", className: "picker", attributes: { "aria-label": "Choose " + ctrl.label },
  ...pressed(() => act([ctrl.open ? "Close" : "Open", ctrl.handle])),
}, "▾");

/** A line never ends between a number and its unit. */
export const keepUnits = (text) => text?.replace(/(\d) (?=\p{L})/gu, "$1\u00a0");

export function makeEntry(ctrl, act) {
  if (!isOpen(ctrl)) return line(ctrl, element("output", {}, ctrl.masked ? "••••" : keepUnits(ctrl.text)));
  return line(ctrl, ...makeField(ctrl), ctrl.hasList ? makePicker(ctrl, act) : null);
}

/** A colour is seen, not read. */
const showText = (text) => (/^#[0-9a-f]{6}$/i.test(text)
  ? element("span", { className: "swatch", style: `background: ${text}`, attributes: { role: "img", "aria-label": text } })
  : text);

export function makeChoice(ctrl, act) {
  if (!isOpen(ctrl)) return line(ctrl, element("output", {}, showText(ctrl.text)));
  const items = ctrl.items.map(({ id, text }) => ({ id, text, shown: showText(text) }));
  return line(ctrl, element("button", {
    type: "button", className: "entry", attributes: namedWithValue(ctrl),
    ...pressed(() => openChoices(ctrl.label, items, ctrl.value, (id) => act(["Choose", ctrl.handle, id]))),
  }, showText(ctrl.text), " ▾"));
}

export function makeTick(ctrl, act) {
  const isRadio = ctrl.class === "RadioButtonCtrl";
  const made = line(ctrl, element("input", {
    type: isRadio ? "radio" : "checkbox", checked: isRadio ? ctrl.selected : ctrl.value, disabled: !isOpen(ctrl),
    attributes: named(ctrl),
  }));
  // The whole line, for a wet glove.
  return isOpen(ctrl) ? Object.assign(made, pressed(() => act(["Toggle", ctrl.handle]))) : made;
}

export function makeSlider(ctrl, act) {
  return line(ctrl, element("input", {
    type: "range", min: ctrl.min ?? 0, max: ctrl.max ?? 100, value: ctrl.value, disabled: !isOpen(ctrl), attributes: named(ctrl),
    onchange: ({ target }) => act(["Level", ctrl.handle, target.value]),
  }), element("output", {}, ctrl.text));
}
