// What a person at the desk does: each button sends its line, filled in from the fields.
const GON = Math.PI / 200;
const fields = (name) => document.querySelector(`[name=${name}]`);
const getNumber = (name) => Number(fields(name).value);
const sections = [...document.querySelectorAll("section")];

const escapeXml = (text) => text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

function fill(line) {
  const isXml = line.includes("<");
  return line.replace(/\{(\w+)\}/g, (_, name) => (isXml ? escapeXml(fields(name).value) : fields(name).value));
}

async function send(channel, line) {
  const answer = await fetch("/send", { method: "POST", body: JSON.stringify([channel, line]) }).catch(() => null);
  document.getElementById("refusal").textContent = !answer ? "The office program has ended." : answer.ok ? "" : (await answer.json()).error;
  await refresh();
}

for (const section of sections) {
  const free = Object.assign(document.createElement("input"), { name: section.dataset.channel + "Line", ariaLabel: "Another line" });
  const button = Object.assign(document.createElement("button"), { textContent: "Send line" });
  button.dataset.line = `{${free.name}}`;
  const own = document.createElement("fieldset");
  own.append(free, button);
  section.append(own, document.createElement("ol"));
}
addEventListener("click", ({ target }) => {
  const line = target.dataset?.line;
  if (line) send(target.closest("section").dataset.channel, fill(line));
});

document.getElementById("quit").onclick = async () => {
  await fetch("/quit", { method: "POST" }).catch(() => {});
  document.getElementById("refusal").textContent = "The office program has ended.";
};

/** The point that was measured, ready to be stored under a name. Without a distance there is none, nor the one before. */
function takeMeasured(line) {
  for (const name of ["east", "north", "height"]) fields(name).value = "";
  if (line.startsWith("MEASURERROR=")) document.getElementById("refusal").textContent = "The instrument could not measure.";
  const values = /^MEASUREVALUES=HZ ([\d.]+)Gon;VZ ([\d.]+)Gon;SD ([\d.]+);/.exec(line);
  if (!values) return;
  const [hz, v, distance] = values.slice(1).map(Number);
  const bearing = (hz + getNumber("orientation")) * GON;
  const level = distance * Math.sin(v * GON);
  fields("east").value = (getNumber("stationEast") + level * Math.sin(bearing)).toFixed(4);
  fields("north").value = (getNumber("stationNorth") + level * Math.cos(bearing)).toFixed(4);
  fields("height").value =
    (getNumber("stationHeight") + getNumber("instrumentHeight") + distance * Math.cos(v * GON) - getNumber("reflectorHeight")).toFixed(4);
}

let measured = "";
async function refresh() {
  const state = await fetch("/state").then((answer) => answer.json(), () => null);
  if (!state) return;
  document.getElementById("project").textContent = state.project || "No project is open.";
  for (const section of sections) {
    const { connected, lines } = state.channels[section.dataset.channel];
    section.classList.toggle("connected", connected);
    const list = section.querySelector("ol");
    const text = JSON.stringify(lines);
    if (list.shown === text) continue;
    list.shown = text;
    list.replaceChildren(...lines.map(({ text: line, isSent }) =>
      Object.assign(document.createElement("li"), { textContent: line, className: isSent ? "sent" : "" })));
    list.scrollTop = list.scrollHeight;
  }
  const last = state.channels.station.lines.filter(({ text }) => /^MEASUR(E|EVALUES|ERROR)=/.test(text)).at(-1)?.text ?? "";
  if (last !== measured) takeMeasured(last);
  measured = last;
}

/** Never before the last answer: on a slow machine the buttons would wait behind the questions. */
async function keepRefreshing() {
  await refresh().catch(console.error);
  setTimeout(keepRefreshing, 500);
}
keepRefreshing();
