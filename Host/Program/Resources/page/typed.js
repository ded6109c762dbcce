// What was typed and is not in the program yet, by control. It outlives its field: another screen may come to the front
// for a while, and a question keeps the program from taking anything.
import { leaveToField } from "./notice.js";
import { send } from "./server.js";

const PAUSE = 1000; // who has typed no longer ago is still at it
const drafts = new Map();
let shown = new Set();
let isBlocked = () => false;
let refresh = async () => {};
let lastInput = -PAUSE;
let isPressing = false;

export const getDraft = (handle) => drafts.get(handle);
export const isTyping = () => performance.now() - lastInput < PAUSE;
export const stopTyping = () => { lastInput = -PAUSE; };

export function type(handle, text) {
  const wasRefused = drafts.get(handle)?.refusal;
  drafts.set(handle, { text, refusal: "" });
  lastInput = performance.now();
  if (wasRefused) refresh();
}

/** Puts the program's value back. */
export function drop(handle) {
  const wasThere = drafts.delete(handle);
  if (wasThere) refresh();
  return wasThere;
}

/** A choice may bring other values along: what was refused in their fields was meant for those before. */
export function dropReplaced(before, after) {
  for (const { handle, text } of after) {
    const isReplaced = before.some((ctrl) => ctrl.handle === handle && ctrl.text !== text);
    if (isReplaced && drafts.get(handle)?.refusal) drop(handle);
  }
}

const getOpen = () => [...drafts].filter(([handle, draft]) => shown.has(handle) && !draft.refusal && !draft.isSent);
export const getRefused = () => [...drafts.keys()].find((handle) => shown.has(handle) && drafts.get(handle).refusal);

/** The calls that hand over what is typed, to go with a key; settle() takes note of what became of them. */
export function take() {
  const open = getOpen();
  for (const [, draft] of open) draft.isSent = true;
  return open.map(([handle, draft]) => ["Enter", handle, draft.text]);
}

async function settle(handle, draft, refusal) {
  if (refusal) await refresh(); // is it the value, or a question that has to be answered first?
  draft.isSent = false;
  if (drafts.get(handle) !== draft) return; // more was typed meanwhile
  if (!refusal) drafts.delete(handle);
  else if (!isBlocked() && shown.has(handle)) {
    draft.refusal = refusal;
    leaveToField(refusal);
  }
  const field = findField(handle);
  if (!refusal && field === document.activeElement) field?.select();
  await refresh();
}

/** Hands over one after the other. Returns the first refusal. */
export async function deliver(entries) {
  let first = "";
  for (const [, handle, text] of entries) {
    const draft = drafts.get(handle);
    if (draft?.text !== text) continue;
    const refusal = await send(["Enter", handle, text]);
    await settle(handle, draft, refusal);
    first ||= refusal;
  }
  return first;
}

/** With Enter: the cursor has gone on, and comes back to what is refused unless more is typed already. */
export async function handOver() {
  stopTyping(); // the program may put the cursor where it goes on
  last = deliver(take());
  if (await last && !drafts.has(document.activeElement?.dataset?.handle)) findField(getRefused())?.focus();
}

export async function accept(entries) {
  for (const [, handle, text] of entries) {
    const draft = drafts.get(handle);
    if (draft?.text === text) await settle(handle, draft, "");
  }
}

export const findField = (handle) => document.querySelector(`[data-handle="${handle}"]`);

/** What stands in fields that were left. */
function deliverLeft() {
  if (isPressing || isBlocked()) return;
  const active = document.activeElement?.dataset?.handle;
  const left = getOpen().filter(([handle]) => handle !== active);
  for (const [, draft] of left) draft.isSent = true;
  if (left.length > 0) last = deliver(left.map(([handle, draft]) => ["Enter", handle, draft.text]));
  last.then(tellCursor);
}

/** The program marks the line with the cursor. */
function tellCursor() {
  const field = document.activeElement;
  if (field?.dataset?.handle && !field.closest(".focus")) send(["Focus", field.dataset.handle]);
}

let last = Promise.resolve();
/** When the program has answered to all that was handed over. */
export const settled = () => last;

export function watch(handlers) {
  ({ isBlocked, refresh } = handlers);
  // A key takes what is typed along, so that both reach the same screen: wait until it is let go.
  addEventListener("pointerdown", () => { isPressing = true; }, true);
  for (const name of ["pointerup", "pointercancel"]) {
    addEventListener(name, () => { isPressing = false; setTimeout(deliverLeft); }, true);
  }
  addEventListener("focusout", ({ target }) => {
    if (target.latest !== undefined && !drafts.has(target.dataset.handle)) target.value = target.latest;
    setTimeout(deliverLeft);
  });
  // After what was typed elsewhere. The cursor may stand in the field already, because Enter has moved it.
  addEventListener("click", ({ target }) => {
    const { handle } = target.dataset;
    const isStillThere = () => document.activeElement?.dataset?.handle === handle;
    if (handle) setTimeout(() => last.then(() => { if (isStillThere() && !isBlocked()) send(["Tap", handle]); }));
  });
}

export function setShown(handles) {
  shown = new Set(handles);
  if (getOpen().some(([handle]) => handle !== document.activeElement?.dataset?.handle)) setTimeout(deliverLeft);
}
