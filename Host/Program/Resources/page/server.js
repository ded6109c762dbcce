// What the page asks of the program. Refusals come back as a text for the surveyor.

async function post(path, calls) {
  const answer = await fetch(path, { method: "POST", body: JSON.stringify(calls) });
  return answer.ok ? "" : (await answer.json()).error;
}

export const act = (...calls) => post("/act", calls);
export const actOnSite = (...calls) => post("/instruments/act", calls);
export const activateInstrument = (kind) => post("/instruments/active", kind);
export const getSite = async () => (await fetch("/instruments")).json();

/** The screen, or null when it is still the one with this revision. */
export async function getScreen(revision, firstRow) {
  const answer = await fetch(`/screen?after=${revision}&first=${firstRow}`);
  if (answer.status === 204) return null;
  if (!answer.ok) throw new Error(answer.statusText);
  return answer.json();
}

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
