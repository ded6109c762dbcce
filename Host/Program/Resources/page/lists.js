// Lists with rows. A long one comes in pages, and what stands in it can be typed.
import { element } from "./element.js";
import { isOpen, keepUnits, line, makeField, makePicker, namedWithValue } from "./lines.js";
import { pressed } from "./press.js";
import { getPictureUrl } from "./server.js";

/** They fit on a screen: chosen without typing. */
const FEW = 12;

/** Long words, and more digits in a row than any coordinate has: "Hauptstrasse 1" and "12345678901234" are ids. */
const ID = /\p{L}{7}|[^\s.°']{11}/u;

/** Numbers, dates and what has a unit are never broken; words and ids are, anywhere. The longest is a date with its time. */
const isNumber = (cell) => /\d/.test(cell) && cell.length <= 19 && (/ /.test(cell) || !/\p{L}/u.test(cell)) && !ID.test(cell);

/** Columns of words in a list of many. A phone has no room for codes beside the coordinates: there they stand below the id. */
const findWords = ({ columns, rows }) => columns.map((_, index) => index > 0 && columns.length > 4 &&
  rows.some(({ cells }) => /\p{L}/u.test(cells[index]) && !isNumber(cells[index])));

/** How a list says that something in this row is beyond its limit. */
const BEYOND = "!";

/** The entry for choosing none, on the first page of a list. */
const NONE = "-----";
const noneOf = (ctrl, page) => (ctrl.offersNone && page.first === 0 ? [{ id: NONE, text: NONE }] : []);

function makePager(ctrl, page) {
  if (ctrl.rowCount <= page.rows && page.first === 0) return null;
  const last = Math.min(page.first + page.rows, ctrl.rowCount);
  const turn = (rows) => pressed(() => page.turnTo(Math.max(0, page.first + rows)));
  return element(
    "div", { className: "pager" },
    element("button", { type: "button", className: "up", disabled: page.first === 0, ...turn(-page.rows) }, "▲"),
    element("button", { type: "button", className: "down", disabled: last === ctrl.rowCount, ...turn(page.rows) }, "▼"),
    `${page.first + 1} to ${last} of ${ctrl.rowCount}`,
  );
}

/** One row can be reached with Tab, the others from there with the arrows. */
function makeRow(id, text, isSelected, isFirst, press, ...cells) {
  return element("tr", {
    className: "row" + (isFirst ? " current" : "") + (isSelected ? " selected" : ""), tabIndex: isFirst ? 0 : -1,
    attributes: { "data-means": text, "data-row": JSON.stringify(id), "aria-selected": isSelected }, ...press,
  }, ...cells);
}

/** Who has gone on to a row means that one. */
export function forgetSearch() {
  const field = document.querySelector("#ctrls .search");
  if (field) field.value = "";
}

/** Typed and found, in place of turned to. */
function makeSearch(ctrl, act, page) {
  if (ctrl.rowCount <= FEW) return null;
  return element("input", {
    className: "entry search", type: "search", placeholder: "Type a name, then Enter", autocomplete: "off", autocapitalize: "off",
    spellcheck: false, enterKeyHint: "search", attributes: { "aria-label": "Find in the list", autocorrect: "off", "data-own": "" },
    onkeydown: async (event) => {
      const { target, key } = event;
      const text = target.value.trim();
      if (key !== "Enter" || text === "") return;
      event.stopPropagation();
      const refusal = await act([ctrl.marking ? "Mark" : "Choose", ctrl.handle, text]);
      if (refusal) return void target.select(); // the next name takes its place
      target.value = "";
      page.showSelected(ctrl.handle);
    },
  });
}

function makeCells({ cells, icon }, isWords) {
  const getLook = (cell, index) => (isWords[index] ? "word beside" : cell === BEYOND ? "beyond" : isNumber(cell) ? "" : "word");
  const made = cells.map((cell, index) => element("td", { className: getLook(cell, index) }, keepUnits(cell)));
  if (icon) made[0].prepend(element("img", { src: getPictureUrl(icon), alt: "", width: 24, height: 24 }));
  const below = cells.filter((_, index) => isWords[index]).join(" ");
  if (below) made[0].append(element("small", { className: "below" }, below));
  return made;
}

export function makeList(ctrl, act, page) {
  // Where rows are marked, the current one is only where the keys work.
  const isChosen = (row) => (ctrl.marking ? row.marked : row.row === ctrl.selected);
  const start = Math.max(0, ctrl.rows.findIndex((row) => row.row === ctrl.selected));
  const choose = (call, row) => { forgetSearch(); act([call, ctrl.handle, row]); };
  const isWords = findWords(ctrl);
  const rows = ctrl.rows.map((row, index) => makeRow(
    row.row, row.cells[0], isChosen(row), index === start,
    { ...pressed(() => choose(ctrl.marking ? "Mark" : "Choose", row.row)), ondblclick: () => act(["Confirm", ctrl.handle, row.row]) },
    ctrl.marking ? element("td", { className: "mark" }, row.marked ? "☑" : "☐") : null,
    ...makeCells(row, isWords),
  ));
  for (const none of noneOf(ctrl, page)) {
    rows.unshift(makeRow(none.id, none.text, ctrl.selected < 0, rows.length === 0, pressed(() => choose("Choose", none.id)),
      element("td", { colSpan: ctrl.columns.length }, none.text)));
  }
  const head = element("tr", {}, ctrl.marking ? element("th") : null,
    ...ctrl.columns.map((column, index) => element("th", { className: isWords[index] ? "beside" : "" }, column.title)));
  const toggle = ctrl.viewCount > 1
    ? element("button", { type: "button", className: "picker", ...pressed(() => act(["Toggle", ctrl.handle])) }, "More columns")
    : null;
  return element(
    "div", { className: "list", attributes: { "data-ctrl": ctrl.handle } },
    makeSearch(ctrl, act, page),
    element("table", { attributes: { role: "grid", "aria-multiselectable": ctrl.marking } }, element("thead", {}, head), element("tbody", {}, ...rows)),
    rows.length === 0 ? element("p", { className: "empty" }, "The list is empty.") : null,
    toggle, makePager(ctrl, page),
  );
}

/** One out of many: typed, or chosen from the list that the key beside it opens. Few are chosen without a keyboard. */
export function makeLongChoice(ctrl, act, page) {
  if (!isOpen(ctrl)) return line(ctrl, element("output", {}, ctrl.text));
  const made = ctrl.takesNew || ctrl.rowCount > FEW
    ? line(ctrl, ...makeField(ctrl), makePicker(ctrl, act))
    : line(ctrl, element("button", {
      type: "button", className: "entry", attributes: namedWithValue(ctrl), ...pressed(() => act([ctrl.open ? "Close" : "Open", ctrl.handle])),
    }, (ctrl.text || " ") + " ▾"));
  if (!ctrl.open) return element("div", {}, made);
  const rows = [...noneOf(ctrl, page), ...ctrl.rows.map((row) => ({ id: row.row, text: row.text }))];
  const start = Math.max(0, rows.findIndex((row) => row.text === ctrl.text));
  return element("div", {}, made, element("div", { className: "list dropped", attributes: { "data-ctrl": ctrl.handle } },
    element("table", { attributes: { role: "grid" } }, element("tbody", {}, ...rows.map((row, index) => makeRow(
      row.id, row.text, row.text === ctrl.text, index === start, pressed(() => act(["Choose", ctrl.handle, row.id])), element("td", {}, row.text))))),
    makePager(ctrl, page)));
}
