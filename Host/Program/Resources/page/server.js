// What the page asks of the program. Refusals come back as a text for the surveyor.

const NO_ANSWER = "The program does not answer.";

async function post(path, calls) {
  try {
    const answer = await fetch(path, { method: "POST", body: JSON.stringify(calls) });
    return answer.ok ? "" : (await answer.json()).error;
  } catch {
    return NO_ANSWER;
  }
}

export const act = (...calls) => post("/act", calls);

/** Asks again and again, but never before the last answer: questions that pile up would keep the surveyor's keys waiting. */
export async function keepAsking(pause, ask) {
  for (;;) {
    try { await ask(); } catch (error) { console.error(error); }
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
}

const PATIENCE = 100;
let last = Promise.resolve();
/** In the order of the user's deeds, though requests may overtake each other. Some are only answered when something has
    been measured or a question been answered: the next ones can't wait for that. */
export function send(...calls) {
  const before = last;
  const answer = before.then(() => act(...calls));
  last = before.then(() => wait(answer));
  return answer;
}

export const wait = (answer) => Promise.race([answer, new Promise((resolve) => setTimeout(resolve, PATIENCE))]);

export const actOnSite = (...calls) => post("/instruments/act", calls);
export const activateInstrument = (kind) => post("/instruments/active", kind);
export const getSite = async () => (await fetch("/instruments")).json();

/** The screen; after the one with this revision the next one, as soon as there is one. */
export async function getScreen(firstRow, revision) {
  const next = revision === undefined ? "" : `&after=${revision}&wait=1`;
  const answer = await fetch(`/screen?first=${firstRow}${next}`, { cache: "no-store" });
  if (!answer.ok) throw new Error(answer.statusText);
  return answer.json();
}

/** Whoever waits for the next screen gets it when this finds a change. */
export const askForChange = (revision) => fetch(`/screen?after=${revision}&rows=1`, { cache: "no-store" }).catch(() => {});

export async function getMap(ctrl, width, height) {
  const answer = await fetch(`/map?ctrl=${encodeURIComponent(ctrl)}&width=${width}&height=${height}`);
  if (!answer.ok) return null;
  return new DOMParser().parseFromString(await answer.text(), "image/svg+xml").documentElement;
}

export async function getMapState(ctrl) {
  const answer = await fetch(`/map/state?ctrl=${encodeURIComponent(ctrl)}&items=0`);
  return answer.ok ? answer.json() : null;
}

/** Where a picture of the application, or one that was taken in the field, can be fetched. */
export const getPictureUrl = (address) =>
  address.startsWith("/resources/") ? address : "/picture?file=" + encodeURIComponent(address);

/** Answered when the time is over. An instrument that starts again meanwhile can't answer, but lets the rest pass. */
export async function letTimePass(seconds) {
  const error = await post("/instruments/time", seconds);
  return error === NO_ANSWER ? "" : error;
}
export const startOffice = () => post("/instruments/office");
export const setController = (wanted) => post("/instruments/controller", wanted);
/** The page finds the program again by itself. */
export const restartInstrument = () => post("/instruments/restart");
export const sendLine = (text) => post("/instruments/line/send", text);
export const acknowledgeLines = (on) => post("/instruments/line/acknowledge", on);
