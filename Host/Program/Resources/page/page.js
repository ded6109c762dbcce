// Shows the screen of the running application and passes on what the surveyor does.
import { CtrlsView, takeTyped } from "./ctrls.js";
import { element } from "./element.js";
import { HomeView } from "./home.js";
import { SitePanel } from "./site.js";
import * as server from "./server.js";

const find = (id) => document.getElementById(id);
const KEYS = 6;
const page = { first: 0, rows: 50, turnTo: (first) => { page.first = first; revision = ""; update(); } };
let revision = "";
let screen = null;
let isShifted = false;
let refusal = "";
let refusalTimer = 0;

const ctrls = new CtrlsView(find("ctrls"), act);
const site = new SitePanel(find("site"));
const home = new HomeView(find("screen"), (id) => act(["Item", id]));

async function act(...calls) {
  const typed = calls[0][0] === "Enter" ? null : takeTyped();
  refusal = await server.act(...(typed ? [typed, ...calls] : calls));
  clearTimeout(refusalTimer);
  if (refusal) refusalTimer = setTimeout(() => { refusal = ""; showInfo(); }, 5000);
  revision = "";
  await update();
}

function showInfo() {
  const text = refusal || screen?.info || (screen?.busy && !screen.progress ? "Please wait…" : "");
  find("info").textContent = text;
  find("info").hidden = !text;
}

function showTabs(tabs) {
  find("tabs").hidden = !tabs;
  find("tabs").replaceChildren(...(tabs ?? []).map((tab, index) => element("button", {
    type: "button", hidden: !tab.visible, onclick: () => act(["Tab", index]),
    attributes: { role: "tab", "aria-selected": tab.active },
  }, tab.title)));
}

function makeMenu(items) {
  const makeItem = (item) => element("li", {}, element(
    "button", { type: "button", className: item.selected ? "selected" : "", onclick: () => act(["Item", item.id]) },
    item.picture ? element("img", { src: server.getPictureUrl(item.picture), alt: "", onerror: (event) => event.target.remove() }) : null,
    element("span", {}, element("b", {}, item.title), element("small", {}, item.text ?? "")),
  ));
  return element("ul", { className: "menu" }, ...items.map(makeItem));
}

function showKeys(keys) {
  const makeKey = (index) => {
    const key = keys[index + (isShifted ? KEYS : 0)];
    return element(
      "button",
      {
        type: "button", className: index === 0 && !isShifted && key?.enabled ? "main" : "", disabled: !key?.enabled || !key.label,
        onclick: () => { const pressed = index + (isShifted ? KEYS : 0); isShifted = false; act(["Key", pressed]); },
      },
      element("small", {}, (isShifted ? "⇧" : "") + "F" + (index + 1)), key?.label ?? "",
    );
  };
  const hasShifted = keys.slice(KEYS).some((key) => key?.label);
  find("keys").replaceChildren(...[...Array(KEYS).keys()].map(makeKey), element("button", {
    type: "button", disabled: !hasShifted, attributes: { "aria-pressed": isShifted },
    onclick: () => { isShifted = !isShifted; showKeys(screen.keys); },
  }, element("small", {}, "⇧"), "Shift"));
}

function showMessage(message) {
  const sheet = find("message");
  const wasOpen = !sheet.hidden;
  sheet.hidden = message === null;
  if (message === null) return;
  sheet.querySelector(".sheet").className = "sheet" + (message.type === 0 ? " bad" : "");
  find("message-text").textContent = message.text;
  find("message-time").hidden = message.secondsLeft === null;
  find("message-time").textContent = `Closes in ${message.secondsLeft} s`;
  const keys = message.keys.map((key, index) => ({ ...key, index })).filter((key) => key.label !== undefined);
  const made = JSON.stringify([message.text, keys]);
  if (wasOpen && sheet.dataset.made === made) return;
  sheet.dataset.made = made;
  find("message-keys").replaceChildren(...keys.map((key, place) => element("button", {
    type: "button", className: place === 0 ? "" : "quiet", disabled: !key.enabled, onclick: () => act(["Key", key.index]),
  }, key.label)));
  if (keys.length === 0 && message.canBeLeft) {
    find("message-keys").append(element("button", { type: "button", onclick: () => act(["Escape"]) }, "Close"));
  }
  find("message-keys").querySelector("button")?.focus();
}

function showProgress(progress) {
  find("progress").hidden = progress === null;
  if (progress === null) return;
  find("progress-title").textContent = progress.title;
  find("progress-text").textContent = progress.text;
  find("progress-cancel").hidden = !progress.canBeCancelled;
  const bar = find("progress").querySelector("progress");
  if (progress.percent < 0) bar.removeAttribute("value");
  else bar.value = progress.percent;
}

/** Nothing is in front: the question whether to end the application comes when its last screen has closed. */
const isBare = () => screen.message !== null && screen.ctrls.length === 0 && !screen.items?.length;

function showFront() {
  document.title = screen.title || "Vellor";
  find("title").textContent = screen.title;
  find("leave").hidden = isHome();
  find("text").textContent = screen.text;
  find("text").hidden = !screen.text;
  showTabs(screen.tabs);
  ctrls.show(screen, page);
  document.querySelector("#screen > .menu")?.remove();
  if (!home.show(screen.items) && screen.items?.length) find("screen").append(makeMenu(screen.items));
}

function show() {
  if (!isBare()) showFront();
  showKeys(screen.keys);
  showInfo();
  showProgress(screen.progress);
  showMessage(screen.message);
}

let isAsking = false;
async function update() {
  if (isAsking) return;
  isAsking = true;
  const patience = setTimeout(() => { find("info").textContent = "Calculating…"; find("info").hidden = false; }, 1500);
  try {
    const answer = await server.getScreen(revision, page.first);
    if (answer !== null) {
      const isOther = screen?.title !== answer.title || screen?.application !== answer.application;
      screen = answer;
      revision = answer.revision;
      if (isOther && page.first > 0) {
        page.first = 0;
        revision = "";
      }
      show();
    }
  } catch {
    screen = null;
    revision = "";
    find("info").textContent = "The program has ended. What was measured is in the job.";
    find("info").hidden = false;
  } finally {
    clearTimeout(patience);
    isAsking = false;
  }
}

/** Nothing lies below the list of applications. */
const isHome = () => screen?.application === 0 && screen.items?.length > 0;

function leave() {
  if (!isHome() || screen.message) act(["Escape"]);
}

// The keys of the controller, on a keyboard. The browser's own F keys would reload or leave the page.
addEventListener("keydown", (event) => {
  const key = /^F([1-6])$/.exec(event.key);
  if (key) {
    event.preventDefault();
    act(["Key", Number(key[1]) - 1 + (event.shiftKey ? KEYS : 0)]);
  } else if (event.key === "Escape") {
    event.preventDefault();
    leave();
  } else if (event.key === "Enter" && !event.target.closest("button, input, select, [tabindex]")) {
    act(["Key", 0]);
  }
});
find("leave").onclick = leave;
find("progress-cancel").onclick = () => act(["Key", 5]);
find("site-toggle").onclick = () => {
  find("site").hidden = !find("site").hidden;
  find("site-toggle").setAttribute("aria-expanded", !find("site").hidden);
  site.refresh();
};

update();
setInterval(update, 200);
setInterval(() => site.refresh(), 700);
