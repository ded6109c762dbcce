// Shows the screen of the running application and passes on what the surveyor does.
import { KeysBar, showMenu, showTabs } from "./bars.js";
import { closeChoices } from "./choices.js";
import { CtrlsView } from "./ctrls.js";
import { followProgram } from "./cursor.js";
import { HomeView } from "./home.js";
import { listen } from "./keyboard.js";
import { showMessage, showProgress } from "./message.js";
import { isNew } from "./morph.js";
import * as notice from "./notice.js";
import { pressed } from "./press.js";
import * as server from "./server.js";
import { SitePanel } from "./site.js";
import { playOnce, playRepeating } from "./sound.js";
import * as typed from "./typed.js";

const find = (id) => document.getElementById(id);
const page = { first: 0, rows: 50, turnTo: (first) => { page.first = first; refresh(); }, showSelected };
let screen = null;

const ctrls = new CtrlsView(find("ctrls"), act);
const keys = new KeysBar(find("keys"), act);
const site = new SitePanel(find("site"));
const home = new HomeView(find("screen"), (id) => act(["Item", id]));

// These go on from what stands on the screen: never with a value that was refused.
const GOES_ON = ["Key", "Tab", "Item", "Confirm"];

/** What a function key means now: its label, and the question that it answers. */
const readKey = (index) => (screen?.message?.text ?? "") + ((screen?.message ?? screen)?.keys[index]?.label ?? "");
const read = ([name, index]) => JSON.stringify([screen?.turn, name === "Key" ? readKey(index) : screen?.message?.text]);

let lastDeed = Promise.resolve(); // until its consequences are on the screen
function send(...calls) {
  const answer = server.send(...calls);
  lastDeed = server.wait(answer).then(refresh);
  return answer;
}

/** Passes on what the user does, and what he has typed before. Returns why it was refused. */
async function act(call) {
  const isPress = GOES_ON.includes(call[0]) && !screen?.progress;
  const goesOn = isPress && !screen?.message;
  if (isPress) {
    const meant = read(call);
    if (goesOn) typed.stopTyping();
    await Promise.all([lastDeed, goesOn && typed.settled()]);
    if (read(call) !== meant) return ""; // what was typed or pressed before has led elsewhere
  }
  if (goesOn && (showRefused() || (call[0] === "Key" && await takeSearch()))) return "refused";
  const before = screen;
  const entries = screen?.message || screen?.progress ? [] : typed.take();
  const patience = setTimeout(askWhetherBusy, 1000);
  const refusal = await send(...entries, call);
  clearTimeout(patience);
  if (refusal && entries.length > 0) {
    // Of the list, only the first refusal is known. What was typed tells by itself what is wrong with it.
    if (await typed.deliver(entries)) {
      showRefused();
      return refusal;
    }
  } else {
    await typed.accept(entries);
  }
  if (call[0] === "Choose" && !refusal) {
    await lastDeed;
    if (before && screen) typed.dropReplaced(before.ctrls, screen.ctrls);
  }
  notice.refuse(screen?.message ? "" : refusal); // the message stands there already
  return refusal;
}

/** A calculation that shows nothing of itself also answers nothing. */
async function askWhetherBusy() {
  const patience = setTimeout(notice.tell, 500, "Calculating…");
  await refresh();
  clearTimeout(patience);
}

function showRefused() {
  const handle = typed.getRefused();
  const field = handle && typed.findField(handle);
  if (!field) return false;
  notice.refuse(`${field.getAttribute("aria-label")}: ${typed.getDraft(handle).refusal}`);
  field.focus();
  return true;
}

/** A key works on what is typed into the search line of a list, as with every other field. */
async function takeSearch() {
  const field = document.querySelector("#ctrls .search");
  const text = field?.value.trim();
  if (!text) return "";
  const handle = field.closest(".list").dataset.ctrl;
  const refusal = await send(["Choose", handle, text]);
  notice.refuse(refusal);
  if (refusal) {
    field.select();
  } else {
    field.value = "";
    await showSelected(handle);
  }
  return refusal;
}

const isHome = () => screen?.application === 0 && screen.items?.length > 0;

/** Nothing lies below the list of applications. Leaving needs no valid input. */
async function leave() {
  if (isHome() && !screen.message) return;
  if (screen?.progress?.canBeCancelled) return void act(["Key", 5]);
  if (!screen?.message) await typed.deliver(typed.take());
  const before = screen?.title;
  const refusal = await send(["Escape"]);
  if (refusal) await refresh(); // it may have led elsewhere all the same
  notice.refuse(screen?.title === before ? refusal : "");
}

/** Nothing is in front: the question whether to end the application comes when its last screen has closed. */
const isBare = () => screen.message !== null && screen.ctrls.length === 0 && !screen.items?.length;

function showFront(isOther) {
  if (isOther) closeChoices();
  if (isNew(find("title"), [screen.title, screen.text, isHome()])) {
    document.title = screen.title || "Vellor";
    find("title").textContent = screen.title;
    find("leave").hidden = isHome();
    find("text").textContent = screen.text;
    find("text").hidden = !screen.text;
  }
  typed.setShown(screen.ctrls.filter((ctrl) => ctrl.visible).map((ctrl) => ctrl.handle));
  showTabs(find("tabs"), screen.tabs, act);
  ctrls.show(screen, page);
  showMenu(find("menu"), home.show(screen.items) ? [] : screen.items, act);
  if (isOther) {
    find("screen").scrollTop = 0;
    if (find("ctrls").querySelector(".list:first-child .selected")) showCurrentRow();
    find("menu").querySelector(".selected")?.scrollIntoView({ block: "center" });
    find("tabs").querySelector("[aria-selected=true]")?.scrollIntoView({ block: "nearest" });
  }
  followProgram(screen, isOther);
}

function draw(isOther) {
  if (!isBare()) showFront(isOther);
  keys.show(screen.keys, isOther ? false : undefined);
  notice.show(screen);
  showProgress(screen.progress);
  showMessage(screen.message, act);
  playRepeating(screen.sound);
  playOnce(screen.played);
}

/** What a field offers lies over the list of the screen. */
const getList = (from) => from?.ctrls.find((ctrl) => ctrl.open) ?? from?.ctrls.find((ctrl) => ctrl.columns);

/** The page of a long list with its selected row. */
function getPageOf(list) {
  const selected = list?.selectedIndex ?? list?.selected;
  return selected >= 0 ? Math.floor(selected / page.rows) * page.rows : 0;
}

const showCurrentRow = () => find("ctrls").querySelector(".row.current")?.scrollIntoView({ block: "center" });

/** What the last field of a low screen offers opens below its edge. */
function showDropped() {
  for (const part of [".dropped", ".dropped .current"]) {
    find("ctrls").querySelector(part)?.scrollIntoView({ block: "nearest" });
  }
}

async function showSelected(handle) {
  await refresh();
  page.first = getPageOf(screen.ctrls.find((ctrl) => ctrl.handle === handle));
  await refresh();
  showCurrentRow();
}

let newest = 0; // revision
/** What is asked for now. Answers overtake each other, and an old screen would turn the page of the present one; only a
    program that has started anew counts from less than was known before the question. */
const makeQuestion = () => ({ first: page.first, known: newest });

function take(answer, { first, known }) {
  if (answer.revision >= known && answer.revision < newest) return;
  newest = answer.revision;
  const isOther = screen?.turn !== answer.turn;
  if (!isOther && first !== page.first) return;
  const list = getList(answer);
  const isOtherList = isOther || list?.handle !== getList(screen)?.handle;
  const wanted = isOtherList ? getPageOf(list) : first;
  if (wanted !== first) {
    page.turnTo(wanted); // the cursor would stand in a row that nobody has chosen, and the keys work where it stands
    return;
  }
  page.first = first; // another answer may have turned it meanwhile
  screen = answer;
  draw(isOther);
  if (isOtherList) showDropped();
}

/** What can't be drawn must not keep the next screens away. */
function show(answer, question) {
  try {
    take(answer, question);
  } catch (error) {
    console.error(error);
  }
}

async function refresh() {
  const question = makeQuestion();
  const answer = await server.getScreen(question.first).catch(() => null); // the loop below tells when the program has ended
  if (answer !== null) show(answer, question);
}

/** For who drives the page from outside, as tests do: what was pressed and typed has reached the program, and the page shows
    what has come of it. */
export async function settle() {
  let deed;
  do {
    deed = lastDeed;
    await refresh();
    await Promise.all([deed, typed.settled()]);
  } while (deed !== lastDeed);
}

const ATTENDED = 5000;
const REST = 200;
let lastTouch = -ATTENDED;
let wake = () => {};
for (const name of ["pointerdown", "keydown"]) {
  addEventListener(name, () => { lastTouch = performance.now(); wake(); }, true);
}

/** Nobody reads ten positions a second, and the battery has to last all day. Who does something sees each change at once. */
const rest = () => new Promise((resolve) => {
  wake = resolve;
  setTimeout(resolve, performance.now() - lastTouch < ATTENDED ? 0 : REST);
});

/** Its questions and sounds end with it. */
function tellEnd() {
  screen = null;
  showProgress(null);
  showMessage(null);
  playRepeating({});
  notice.tell("The program has ended. What was stored is in the job.");
}

async function watch() {
  for (;;) {
    await rest();
    const question = makeQuestion();
    const answer = await server.getScreen(question.first, screen?.revision).catch(() => null);
    if (answer === null) {
      tellEnd();
      await new Promise((resolve) => setTimeout(resolve, 500));
    } else {
      show(answer, question);
    }
  }
}

Object.assign(find("leave"), pressed(leave));
Object.assign(find("progress-cancel"), pressed(() => act(["Key", 5])));
find("site-toggle").onclick = () => {
  find("site").hidden = !find("site").hidden;
  find("site-toggle").setAttribute("aria-expanded", !find("site").hidden);
  site.refresh();
};
typed.watch({ isBlocked: () => !screen || Boolean(screen.message || screen.progress || screen.busy), refresh });
listen({ act, leave, readKey });
watch();
// A map only tells when it is asked whether it has changed.
server.keepAsking(200, () =>
  screen?.ctrls.some((ctrl) => ctrl.class === "GeospatialViewCtrl") && server.askForChange(screen.revision));
server.keepAsking(700, () => site.refresh());
