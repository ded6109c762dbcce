// One line over the content, just above the keys: it moves nothing, and what lies under it can be pressed.
const SHOWN = 5000;
let shown = null;
let refusal = "";
let timer = 0;
let atField = "";

function draw() {
  const info = shown?.info === atField ? "" : shown?.info;
  const text = refusal || info || (shown?.busy && !shown.progress ? "Please wait…" : "");
  const line = document.getElementById("info");
  if (line.textContent !== text) line.textContent = text;
  line.hidden = !text;
}

/** Stands beside the field for as long as it holds. Here it would stay when the value is mended. */
export function leaveToField(text) {
  atField = text;
  draw();
}

export function show(screen) {
  if (shown?.info === atField && screen.info !== atField) atField = "";
  shown = screen;
  draw();
}

/** Why the program did not do it; an empty text takes back the last reason. */
export function refuse(text) {
  clearTimeout(timer);
  refusal = text;
  if (text) timer = setTimeout(refuse, SHOWN, "");
  draw();
}

export const tell = (info) => show({ info });
