// What holds for all screens: job and instrument in the header, and the file that somebody wants to see.
import { element } from "./element.js";
import { isAsked } from "./message.js";
import { isNew } from "./morph.js";
import { keepAsking } from "./server.js";

const INSTRUMENTS = { 1: "GNSS", 2: "Total station" };
const UNKNOWN = "application/octet-stream";
const state = document.getElementById("instruments-state");
let shownFile = null;

function showFile({ address, type }) {
  document.getElementById("file")?.remove();
  const name = decodeURIComponent(address.slice(address.lastIndexOf("/") + 1));
  const before = document.activeElement;
  const close = () => { viewer.remove(); before?.focus(); };
  const viewer = element(
    "div", { id: "file", attributes: { role: "dialog", "aria-label": name } },
    element("header", {}, element("h1", {}, name),
      // Pictures of a report show there only: a frame without rights gets none.
      element("a", { href: address, target: "_blank", rel: "noopener" }, "In a tab"),
      element("a", { href: address, download: name }, "Save"),
      element("button", { type: "button", onclick: close }, "Close")),
    type === UNKNOWN
      ? element("p", {}, "A browser cannot show this kind of file. \"Save\" keeps it for the program that can.")
      // Without scripts and without this page's rights, whatever the file holds.
      : element("iframe", { src: address, attributes: { sandbox: "" } }));
  document.getElementById("controller").append(viewer);
  if (!isAsked()) viewer.querySelector("button").focus();
}

// The keys of the screen below rest meanwhile.
addEventListener("keydown", (event) => {
  const viewer = document.getElementById("file");
  if (!viewer || isAsked()) return;
  event.stopImmediatePropagation();
  if (event.key === "Escape") viewer.querySelector("button").click();
  if (/^F\d/.test(event.key)) event.preventDefault();
}, true);

async function update() {
  try {
    const answer = await fetch("/status");
    if (!answer.ok) return;
    const { job, instrument, unit, file } = await answer.json();
    // Lists of coordinates name no unit. Metres go without saying, feet and inches have their marks.
    const rest = [INSTRUMENTS[instrument], unit === "m" ? "" : unit].filter(Boolean);
    if (isNew(state, [job, rest])) {
      state.replaceChildren(element("span", { className: "job" }, job || "No job"), ...rest.map((text) => " · " + text));
    }
    if (shownFile !== null && shownFile !== file.number) showFile(file);
    shownFile = file.number;
  } catch {
    shownFile = null;  // the program has ended; another one counts anew
  }
}

keepAsking(500, update);
