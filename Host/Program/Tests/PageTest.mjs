// VELLOR_BUILD=build/release node --test PageTest.mjs: the page in a browser, and the server's manners.
import assert from "node:assert/strict";
import { spawnSync } from "node:child_process";
import { request } from "node:http";
import { connect } from "node:net";
import { join } from "node:path";
import { after, afterEach, before, test } from "node:test";
import { Browser, Program, sleep, waitFor } from "./Browser.mjs";

const build = process.env.VELLOR_BUILD;
const bin = join(build, "bin/vellor");
const pictures = join(build, "pictures");
const ESCAPE = "\uE00C";
const ENTER = "\uE007";
const TAB = "\uE004";
const UP = "\uE013";
const DOWN = "\uE015";
const F1 = "\uE031";
const F2 = "\uE032";
const F3 = "\uE033";
const F4 = "\uE034";
const F5 = "\uE035";
let program;
let browser;

before(async () => {
  program = await Program.start(bin);
  browser = await Browser.start();
  await browser.open(program.url);
});
after(async () => {
  await browser?.stop();
  await program?.stop();
});

test("shows the installed applications", async () => {
  await browser.see("Applications", "#title");
  await browser.see("Plumbright", ".menu");
  await browser.takePicture(pictures, "applications");
});

test("the side panel moves the instruments", async () => {
  await browser.click("Site");
  await browser.see("GNSS rover", "#site");
  const getRover = async () => (await (await fetch(program.url + "/instruments")).json()).rover;
  const before = await getRover();
  await browser.click("N", "#site .pad button");
  await waitFor("the rover to arrive", async () => Math.abs((await getRover()).n - before.n - 1) < 0.001);
  await browser.click("GNSS", "#site button");
  await browser.see("GNSS", "#site button[aria-pressed=true]");
  await browser.click("Total station", "#site button");
  await browser.click("Site");
});

test("each application does its work", async () => {
  await browser.click("Plumbright", ".menu button");
  await browser.see("the station");
  await browser.type(F1);
  await browser.see("Zenith line", "#title");
  await program.actOnSite(["AimAt", "Zenith"]);
  await browser.type(F1);
  await browser.see("E 0.012 m");
  await browser.seeNotice("S1PBR is stored.");
  await browser.takePicture(pictures, "plumbright");
  await browser.type(ESCAPE);
  await browser.see("Reference point", "#title");
  await browser.type(ESCAPE);

  await browser.click("Fastsoil", ".menu button");
  await browser.see("Site grid");
  await browser.type(F1);
  await browser.see("Ground scale factor", "#title");
  await browser.takePicture(pictures, "fastsoil");
  await browser.type(ESCAPE);
  await browser.see("Ground coordinate system", "#title");
  await browser.type(ESCAPE);

  await browser.click("Pulse", ".menu button");
  await browser.see("Events", "#title");
  await browser.type(F3);
  await browser.see("12:05:04.845123270");
  await browser.takePicture(pictures, "pulse");
  await browser.type(ESCAPE);
  await browser.see("Events", "#title");
  await browser.type(ESCAPE);
  await browser.see("Applications", "#title");
});

/** Where values on the screen change ten times a second. */
async function walkInPulse() {
  await browser.click("Pulse", ".menu button");
  await browser.see("Events", "#title");
  await program.actOnSite(["SetPositionRate", 10], ["PlaceRover", 1010, 1005, 100.3], ["MoveRover", 1040, 1005, 100.3, 600]);
}

const find = async (label) => (await program.getScreen()).ctrls.find((ctrl) => ctrl.label.trim() === label && ctrl.visible);
const getField = async (label) => `[data-handle="${(await find(label)).handle}"]`;
const getKey = async () => (await program.getScreen()).keys[0].label;

const hasCursor = (label) => waitFor(`the cursor on ${label}`, () => browser.run(
  "return document.activeElement.getAttribute('aria-label') === arguments[0]", label));

async function leaveAll() {
  await waitFor("the first screen", async () => {
    const { title, message } = await program.getScreen();
    return (title === "Applications" && !message) || program.act(message ? ["Key", 3] : ["Escape"]).then(() => false, () => false);
  });
  await browser.see("Applications", "#title");
}
afterEach(leaveAll);

test("a value that gets shorter leaves the lines below it in their places", async () => {
  await walkInPulse();
  await browser.run("document.querySelector('#controller').style.maxWidth = '460px'");
  const getTop = () => browser.run(`
    const line = [...document.querySelectorAll(".line")].find((line) => line.innerText.startsWith("3D quality"));
    const drawn = new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    return drawn.then(() => Math.round(line.getBoundingClientRect().top));`);
  await program.actOnSite(["PlaceRover", 123456.789, 5123456.789, 100.3]);
  await browser.see("5123456", ".line.fixed");
  const before = await getTop();
  await program.actOnSite(["PlaceRover", 1, 2, 3]);
  await browser.see("3.000", ".line.fixed");
  assert.equal(await getTop(), before);
  await browser.run("document.querySelector('#controller').style.maxWidth = ''");
  await waitFor("the line to need one row", async () => (await getTop()) < before);
});

test("a program that is slow to answer is not asked again meanwhile", async () => {
  const getTime = () => browser.run("return performance.now()");
  const getTimesAsked = () => browser.run(
    "return performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('/status')).map(({ startTime }) => startTime)");
  await browser.run("performance.clearResourceTimings()");
  program.child.kill("SIGSTOP");
  const stopped = await getTime();
  await sleep(3000);
  const woken = await getTime();
  program.child.kill("SIGCONT");
  const times = await waitFor("the next question", async () => {
    const asked = await getTimesAsked();
    return asked.some((time) => time > woken) && asked;
  });
  assert.ok(times.filter((time) => time > stopped && time < woken).length <= 1, times.join());
});

test("what is typed arrives while the rover walks", async () => {
  await walkInPulse();
  for (const [label, by, typed, end, expected] of [
    ["Antenna height", "mouse", "1.625", ENTER, "1.625"],
    ["Point id", "mouse", "P-1042", TAB, "P-1042"],
    ["Antenna height", "touch", "1,5", null, "1.500"], // then another field is touched
    ["Point id", "touch", "W 7", null, "W 7"],
  ]) {
    await browser.run("document.activeElement.blur()");
    await browser.press(await getField(label), by);
    await browser.typeSlowly(typed);
    if (end) await browser.type(end);
    else await browser.press(await getField(label === "Antenna height" ? "Point id" : "Antenna height"), by);
    await waitFor(`${label} to be ${expected}`, async () => (await find(label)).text === expected);
  }
});

test("a click into the field where the cursor stands already replaces its text, and is told", async () => {
  await walkInPulse();
  await browser.run(`
    const ask = window.fetch;
    window.taps = [];
    window.fetch = (path, options) => {
      if (options?.body?.includes("Tap")) taps.push(JSON.parse(options.body)[0][1]);
      return ask(path, options);
    };`);
  const getTaps = () => browser.run("return taps");
  await browser.press(await getField("Point id"));
  await browser.typeSlowly("W9");
  await browser.type(ENTER);
  const field = await getField("Antenna height");
  await waitFor("the cursor", () => browser.run("return document.activeElement === document.querySelector(arguments[0])", field));
  const id = (await find("Point id")).handle;
  const height = (await find("Antenna height")).handle;
  assert.deepEqual(await getTaps(), [id]);
  await browser.press(field);
  await waitFor("the tap", async () => (await getTaps()).join() === [id, height].join());
  await browser.typeSlowly("1.7");
  await browser.type(ENTER);
  await waitFor("the height", async () => (await find("Antenna height")).text === "1.700");
});

test("a job and its first point are made by keyboard alone, and a shown file closes by itself", async () => {
  await browser.click("Open, make or close a job", ".menu button");
  await browser.see("Jobs", "#title");
  await browser.type(F2);
  await browser.see("New job", "#title");
  await hasCursor("Name");
  await browser.typeSlowly("Bridge "); // as a phone's keyboard writes it
  await browser.type(F1);
  await browser.see("Bridge", ".menu");
  await browser.click("Points", ".menu button");
  await browser.see("The list is empty.");
  await browser.type(F2);
  await hasCursor("Point id");
  await browser.typeSlowly("P-1");
  await browser.type(ENTER + ENTER); // without a code
  for (const value of ["1000,5", "2000", "100"]) {
    await browser.typeSlowly(value);
    await browser.type(ENTER);
  }
  await browser.type(ENTER);
  await browser.see("1000.500", ".list");
  await browser.type(ESCAPE);
  await browser.see("Applications", "#title");

  await browser.click("Files", ".menu button");
  await browser.see("Files", "#title");
  await browser.type(F1);
  await browser.see("Close", "#file");
  await browser.type(ESCAPE);
  await waitFor("the file to close", async () => (await browser.getText("#file")) === "");
  assert.equal((await program.getScreen()).title, "Files");
  await browser.type(ESCAPE);
});

test("a question lies over the file that is shown, and is answered first", async () => {
  await browser.click("Files", ".menu button");
  await browser.see("Files", "#title");
  await browser.type(F1);
  await browser.see("Close", "#file");
  await program.act(["Escape"], ["Item", POINTS], ["Key", 1]);
  for (const answer of [() => browser.press("#message button"), () => browser.type(ESCAPE)]) {
    await program.act(["Key", 0]);
    await browser.see("Easting is missing.", "#message:not([hidden])");
    await answer();
  }
  await browser.see("Close", "#file");
  await browser.type(ESCAPE);
  await waitFor("the file to close", async () => (await browser.getText("#file")) === "");
  await hasCursor("Easting");
  await program.act(["Escape"], ["Escape"]);
});

test("a function key takes the row where the cursor stands", async () => {
  await browser.click("Open, make or close a job", ".menu button");
  await browser.see("Jobs", "#title");
  const isThere = () => browser.run("return document.activeElement.dataset.means === 'Sample'");
  await browser.run("document.querySelector('.list .row.current').focus()");
  await waitFor("the cursor on another job", async () => (await isThere()) || browser.type(DOWN).then(() => false));
  await browser.type(F1);
  await browser.see("Sample", ".menu");

  await browser.click("Girderon", ".menu button");
  await browser.click("Continue", "#keys button");
  await browser.see("Choose a task", "#title");
  await browser.run("document.querySelector('#menu button').focus()");
  await browser.type(F1);
  await browser.see("What do you want to measure?");
  await program.act(["Escape"], ["Escape"], ["Escape"]);
  await browser.see("Applications", "#title");
});

test("where rows are marked it takes that row as well, and marks nothing", async () => {
  await browser.click("Tessellon", ".menu button");
  await browser.see("Points of the job");
  await program.act(["Toggle", 3], ["Key", 0]);
  await browser.see("T2", ".list");
  await browser.run("document.querySelector('.list .row.current').focus()");
  await browser.type(DOWN + DOWN);
  const name = await browser.run("return document.activeElement.dataset.means");
  await browser.type(F3);
  await seePoint(name);
  await browser.type(ESCAPE);
  await browser.see("☐", ".list");
  assert.equal(await browser.run("return document.querySelectorAll('.list tr.selected').length"), 0);
  await browser.run("document.querySelector('.list .row.current').focus()");
  await browser.type(" ");
  await browser.see("☑", ".list");
  await program.act(["Escape"], ["Escape"]);
  await browser.see("Applications", "#title");
});

/** In the job's list of points. */
async function addPoints(names) {
  await program.act(["Key", 1]);
  const handles = (await program.getScreen()).ctrls.map(({ id }) => id);
  const [id, , east, north] = handles;
  await program.act(["Escape"]);
  for (const name of names) {
    await program.act(["Key", 1], ["Enter", id, name], ["Enter", east, "1000"], ["Enter", north, "1000"]);
    await program.act(["Key", 0]);
  }
}
const seePoint = (name) => waitFor(name, async () => (await find("Point id"))?.text === name);

const [JOBS, POINTS] = [10001, 10002];
const openJob = (name) => program.act(["Item", JOBS], ["Choose", "#0", name], ["Key", 0]);

test("nothing is refused when the way back leads to another screen first", async () => {
  await browser.click("Heightrun", ".menu button");
  await program.actOnSite(["SetTimes", 0, 0, 0], ["AimAt", "T1"]);
  for (const calls of [["Enter", 1, "Street"], ["Key", 0], ["Key", 0], ["Enter", 1, "Start"], ["Enter", 2, "100"], ["Key", 0], ["Enter", 3, "0"]]) {
    await program.act(calls);
  }
  const hasFace = async (face) => (await find(`dH, face ${face}`)).text !== "";
  for (const face of [1, 2]) await waitFor(`face ${face}`, () => program.act(["Key", 1]).then(() => hasFace(face)));
  await program.act(["Key", 4]);
  await browser.see("Levelling: intermediate", "#title");
  await browser.type(ESCAPE);
  await browser.see("Levelling: foresight", "#title");
  await sleep(300);
  assert.equal(await browser.getText("#info"), "");
});

test("in a list of many pages the keys work on the chosen row, and on the one that is typed", async () => {
  await browser.click("Open, make or close a job", ".menu button");
  await program.act(["Key", 1], ["Enter", (await find("Name"))?.handle ?? "#0", "Long"], ["Key", 0]);
  await browser.click("Points", ".menu button");
  await browser.see("The list is empty.");
  await addPoints(Array.from({ length: 120 }, (_, i) => `P${i + 1}`));

  // The one that was stored last is chosen, on the third page.
  const { ctrls: [{ rows, selected, handle }] } = await (await fetch(program.url + "/screen?first=100")).json();
  const chosen = rows.find(({ row }) => row === selected).cells[0];
  await browser.see(chosen, ".list .selected");
  await browser.type(F3);
  await seePoint(chosen);
  await browser.type(ESCAPE);
  await browser.see(chosen, ".list .selected");

  await browser.run("document.querySelector('.search').focus()");
  await browser.typeSlowly("P7");
  await browser.type(F3);
  await seePoint("P7");
  await browser.type(ESCAPE);
  await browser.see("P7", ".list .selected");
  await browser.run("document.querySelector('.search').focus()");
  await browser.typeSlowly("none");
  await browser.type(F3);
  await browser.seeNotice("There is no such row.");
  assert.equal((await program.getScreen()).title, "Points");
  await browser.typeSlowly("P9");
  await browser.press("#keys button:nth-child(3)"); // has no label
  await sleep(500);
  assert.equal((await program.getScreen()).title, "Points");
  await browser.press("#keys button");
  await seePoint("P9");
  await browser.type(ESCAPE);
  await browser.see("P9", ".list .selected");
  await browser.run("document.querySelector('.search').focus()");
  await browser.typeSlowly("P118");
  await browser.type(F4);
  await browser.see("P118", "#message");
  await browser.see("P118", ".list .selected"); // behind the question stands what it is about
  await browser.type(ESCAPE);
  await waitFor("the question to close", async () => !(await program.getScreen()).message);
  await program.act(["Choose", handle, "P1"], ["Escape"]);
  await browser.click("Long", ".menu button");
  await program.act(["Choose", "#0", "Sample"], ["Key", 0]);
});

test("an answer that comes late doesn't turn the page of a list", async () => {
  await openJob("Long");
  await program.act(["Item", POINTS], ["Choose", "#0", "P120"], ["Key", 2], ["Escape"]);
  await browser.see("101 to 120", ".pager");
  await browser.run(`
    const { fetch } = window;
    window.fetch = async (...request) => {
      const answer = await fetch(...request);
      const isNext = !window.release && request[0].startsWith("/screen") && (await answer.clone().json()).title !== "Points";
      if (isNext) await new Promise((resolve) => { window.release = resolve; });
      return answer;
    };`);
  await program.act(["Choose", "#0", "P119"]); // answers the question that is on its way already
  await browser.see("P119", ".list .selected");
  await program.act(["Key", 1]);
  await waitFor("the answer to be held", () => browser.run("return Boolean(window.release)"));
  await browser.type(ESCAPE);
  await browser.run("window.release()");
  await sleep(500);
  await browser.see("101 to 120", ".pager");
  await program.act(["Escape"]);
  await openJob("Sample");
});

test("a phone shows the points with whole codes and with their heights, in a national grid too", async () => {
  await openJob("Sample UTM");
  await browser.click("Points", ".menu button");
  for (const [width, height] of [[390, 844], [360, 640]]) {
    await browser.resize(width, height);
    await browser.see("TARGET", ".list");
    assert.ok(await browser.run(`
      const list = document.querySelector(".list");
      const oneLine = 24;
      return list.scrollWidth <= list.clientWidth && [...list.querySelectorAll(".below")].every((code) => code.offsetHeight < oneLine)`));
  }
  await browser.resize(1000, 720);
  await browser.type(ESCAPE);
  await openJob("Sample");
});

test("on a low screen the answer stays in sight and covers no field", async () => {
  await browser.click("Feedcast", ".menu button");
  await browser.click("Measure", "#tabs button");
  for (const [width, height] of [[360, 640], [844, 390]]) {
    await browser.resize(width, height);
    await waitFor(`the answer at ${width} x ${height}`, () => browser.run(`
      const getBox = (selector) => document.querySelector(selector).getBoundingClientRect();
      const isInSight = () => getBox(".answer").bottom <= getBox("#keys").top;
      return isInSight() && [...document.querySelectorAll("#ctrls .entry")].every((field) => {
        field.focus();
        const { x, y, width, height } = field.getBoundingClientRect();
        return field.contains(document.elementFromPoint(x + width / 2, y + height - 5)) && isInSight();
      })`));
  }
  await browser.resize(1000, 720);
});

test("a phone shows what the last field of a screen offers", async () => {
  await browser.click("StakeTrial", ".menu button");
  await browser.click("With the total station", ".menu button");
  await browser.resize(390, 844);
  await browser.click("Round prism", "#ctrls button");
  await waitFor("the choices above the keys", () => browser.run(
    "const choice = [...document.querySelectorAll('.dropped .row')].at(-1)?.getBoundingClientRect();" +
    "return choice && choice.bottom <= document.querySelector('#keys').getBoundingClientRect().top"));
  await browser.resize(1000, 720);
});

test("a phone offers its number pad only where it has all that can be typed", async () => {
  const [distance, timeOfDay, angle] = [9, 6, 11];
  const lines = [[distance, "2.500", "m"], [distance, "8' 2.425\"", ""], [distance, "", ""], [timeOfDay, "12:30", ""],
    [angle, "12.5000", "gon"], [angle, "0°00'20\"", ""]];
  const pads = await browser.run(`return import("/lines.js").then(({ makeField }) => arguments[0].map(([kind, text, unit]) =>
    makeField({ class: "EditValueCtrl", handle: "none", kind, text, unit })[0].inputMode))`, lines);
  assert.deepEqual(pads, ["decimal", "text", "text", "text", "decimal", "text"]);
});

test("an answer is much larger than its neighbours, and whole", async () => {
  const texts = ["-0.012", "2600000.123", "12+345.678", "17060367.454", "359°59'59\""];
  for (const [width, height, besideMap] of [[1000, 720], [1280, 800, "430px"], [601, 800], [390, 844], [320, 640], [844, 390]]) {
    await browser.resize(width, height);
    await browser.run("document.querySelector('#ctrls').style.width = arguments[0] ?? ''", besideMap);
    const wrong = await browser.run(`return import("/lines.js").then(({ makeEntry }) => arguments[0].filter((text) => {
      const lines = [true, false].map((answer) => makeEntry({ class: "EditValueCtrl", label: "Value", state: 1, text, unit: "ftUS", answer }));
      document.querySelector("#ctrls").append(...lines);
      const [size, sizeBeside] = lines.map((line) => parseFloat(getComputedStyle(line.querySelector("output")).fontSize));
      const digits = document.createRange();
      digits.selectNodeContents(lines[0].querySelector("output"));
      const isWhole = digits.getClientRects().length === 1 &&
        digits.getBoundingClientRect().right < lines[0].querySelector(".unit").getBoundingClientRect().left;
      lines.forEach((line) => line.remove());
      return !isWhole || size < 1.5 * sizeBeside;
    }))`, texts);
    assert.deepEqual(wrong, [], `${width} x ${height}`);
  }
  await browser.resize(1000, 720);
});

test("nothing goes on with a value that was refused", async () => {
  await walkInPulse();
  const field = await getField("Antenna height");
  await browser.press(field);
  await browser.typeSlowly("1x5");
  await browser.type(F1);
  await browser.see("not valid", ".why");
  await browser.press("#keys button");
  assert.equal(await getKey(), "Measure");
  assert.equal(await browser.run("return document.querySelector(arguments[0]).value", field), "1x5");
  await browser.typeSlowly("1.5");
  await browser.type(F1);
  await waitFor("the measurement", async () => (await getKey()) === "Stop");
  assert.equal((await find("Antenna height")).text, "1.500");
});

test("a choice brings its own value in place of one that was refused", async () => {
  await browser.click("Tessellon", ".menu button");
  await browser.see("Reference", "#title");
  await program.act(["Key", 6]);
  await browser.click("Colour scale", "#tabs button");
  await browser.see("Edit", "#keys");
  await browser.type(F3);
  await browser.see("Value", "#ctrls");
  const field = await getField("Value");
  await browser.press(field);
  await browser.typeSlowly("0.008");
  await browser.type(ENTER);
  await browser.see("Allowed are", ".why");
  await browser.press("button[aria-label^=Step]");
  await browser.click("3", ".choices .menu button");
  await waitFor("the third value", () => browser.run("return document.querySelector(arguments[0]).value === '-0.010'", field));
});

test("a press that follows another and finds another label belongs to the first", async () => {
  await walkInPulse();
  for (const press of [() => browser.type(F1), () => browser.press("#keys button"), () => browser.press("#keys button", "touch")]) {
    assert.equal(await getKey(), "Measure");
    // However busy the machine is, they follow at once.
    await browser.run("const now = performance.now(); performance.now = () => now");
    for (let i = 0; i < 3; ++i) await press();
    await browser.run("delete performance.now");
    assert.equal(await getKey(), "Stop");
    await browser.type(ESCAPE);
  }
});

test("each press of a key counts once, however long it takes", async () => {
  await walkInPulse();
  const next = { Measure: "Stop", Stop: "Store" };
  for (const press of [
    () => browser.press("#keys button", "mouse", 400),
    () => browser.press("#keys button", "touch", 900),
    () => browser.holdKey("F1", 112),
  ]) {
    const before = await getKey();
    const expected = next[before] ?? "Store";
    await press();
    await waitFor(`"${expected}" after "${before}"`, async () => (await getKey()) === expected);
    await sleep(300);
    assert.equal(await getKey(), expected, `pressed twice after "${before}"`);
  }
  await waitFor("the point's own screen", async () => (await program.getScreen()).title !== "Events");
});

test("a code is typed or chosen with the keyboard alone, a new one too", async () => {
  await walkInPulse();
  for (const label of ["Measure", "Stop", "Store"]) {
    await waitFor(label, async () => (await getKey()) === label);
    await program.act(["Key", 0]);
  }
  await waitFor("the line for the code", () => find("Code"));
  const field = await getField("Code");
  await waitFor("its field", () => browser.run("return document.querySelector(arguments[0])", field));
  const isThere = () => browser.run("return document.activeElement === document.querySelector(arguments[0])", field);
  await waitFor("the cursor in the field", async () => (await isThere()) || browser.type(DOWN));
  await browser.typeSlowly("HYDRANT");
  await browser.type(ENTER);
  await waitFor("the new code", async () => (await find("Code")).text === "HYDRANT");
  await browser.run("document.querySelector(arguments[0]).focus()", field);
  await browser.type(DOWN + ENTER); // opens the list
  await browser.see("CORNER", "#ctrls");
  await browser.type(DOWN + DOWN + UP + ENTER);
  await waitFor("the chosen code", async () => !["HYDRANT", "-----"].includes((await find("Code")).text));

  const { title } = await program.getScreen();
  await program.act(["Open", (await find("Code")).handle]);
  await waitFor("the cursor on the chosen row", () => browser.run(
    "const row = document.querySelector('.dropped .row.selected'); const stays = row && row === document.activeElement;" +
    "row?.focus(); return stays"));
  await browser.type(ENTER); // on the code that it has
  await waitFor("the closed list", async () => !(await find("Code"))?.open);
  await program.act(["Open", (await find("Code")).handle]);
  await browser.see("CORNER", "#ctrls");
  await browser.type(ESCAPE);
  await waitFor("the list closed again", async () => !(await find("Code"))?.open);
  assert.equal((await program.getScreen()).title, title, "it chose and closed, and pressed no key");
});

test("the browser's Back does what Escape does, several times in a row", async () => {
  const goBack = () => browser.ask("POST", "/back", {});
  await browser.click("Fastsoil", ".menu button");
  await browser.see("Site grid");
  await browser.type(F1);
  await browser.see("Ground scale factor", "#title");
  await goBack();
  await browser.see("Ground coordinate system", "#title");
  await goBack();
  await browser.see("Applications", "#title");
  await goBack();
  assert.equal((await program.getScreen()).title, "Applications");

  await browser.click("Points", ".menu button");
  await browser.click("New", "#keys button");
  await hasCursor("Point id");
  await browser.typeSlowly("half");
  await goBack();
  await browser.see("not stored yet", "#message");
  await goBack(); // it stays
  await waitFor("the question to close", async () => !(await program.getScreen()).message);
  assert.equal((await find("Point id")).text, "half");
  await program.act(["Escape"]);
  await program.act(["Key", 3]);
  await browser.see("Points", "#title");
  await program.act(["Escape"]);
});

test("a function key takes what is chosen on a page of choices", async () => {
  await browser.click("Units", ".menu button");
  await browser.see("Metres", "#ctrls");
  await browser.run("document.querySelector('button.entry').focus()");
  await browser.type("i"); // opens the choices at the first one with this letter
  await browser.see("International feet", ".choices");
  await browser.type(F1);
  await browser.see("Applications", "#title");
  await browser.see("ft", "#instruments-state");
  await browser.click("Units", ".menu button");
  await program.act(["Choose", "#0", "Metres"], ["Key", 0]);
});

test("the cursor stands where something is missing", async () => {
  await browser.click("Fastsoil", ".menu button");
  await browser.see("Site grid");
  await browser.type(F1);
  await browser.see("Ground scale factor", "#title");
  await browser.type(F1);
  await browser.see("above 0", "#message");
  await browser.type(ENTER);
  await waitFor("the cursor", () => browser.run("return document.activeElement.getAttribute('aria-label') === 'Ground scale factor'"));
  await browser.type(ESCAPE);
  await browser.see("Ground coordinate system", "#title");
  await browser.type(ESCAPE);
  await browser.see("Applications", "#title");
});

test("a page that was loaded again has the cursor where it was", async () => {
  await browser.click("Points", ".menu button");
  await browser.see("Points", "#title");
  await browser.type(F2);
  await hasCursor("Point id");
  await browser.run("document.querySelector('[aria-label=Easting]').focus()");
  await waitFor("the program to know", async () => (await find("Easting")).focus);
  await browser.open(program.url);
  await hasCursor("Easting");
  await browser.type(ESCAPE);
  await browser.see("Points", "#title");
  await browser.type(ESCAPE);
});

test("Enter goes on from a choice, a question and the last field", async () => {
  await browser.click("Athletics", ".menu button");
  await browser.see("Choose an event");
  await browser.click("Discus", ".menu button");
  await waitFor("the choice", () => browser.run("return document.querySelector('.menu .selected')?.innerText.includes('Discus')"));
  await browser.type(ENTER);
  await browser.click("Centre of the circle", ".menu button");
  await browser.see("Slope distance", "#ctrls"); // a key pressed before is that of the screen before
  await program.actOnSite(["AimAt", "T1"]);
  await browser.type(F2);
  await waitFor("a distance", async () => (await program.getScreen()).ctrls.some(({ label, text }) => label === "Slope distance" && text));
  await browser.type(F3);
  await browser.see("Done", "#keys");
  await program.act(["Key", 3], ["Escape"], ["Item", 2], ["Key", 0], ["Escape"], ["Item", 1]);
  await browser.see("Choose an event");
  await browser.type(F1);
  await browser.see("Go on with the centre", "#message");
  await browser.type(ENTER);
  await waitFor("the throws to be chosen", () => browser.run("return document.activeElement.innerText === 'Throws'"));
  await browser.type(ENTER);
  await waitFor("the athlete's field", () => browser.run("return document.activeElement.getAttribute('aria-label') === 'Athlete'"));
  await browser.type("101" + ENTER);
  await waitFor("the key that measures", () => browser.run("return document.activeElement.innerText.includes('Measure')"));
  await program.act(["Escape"], ["Escape"], ["Escape"]);
  await browser.see("Applications", "#title");
});

test("the arrows choose, and the keys go on with that choice", async () => {
  await browser.click("Tessellon", ".menu button");
  await browser.see("What do you want to compare with?");
  await program.act(["Toggle", 3]);
  const isChosen = (label) => browser.run("return document.querySelector('input[type=radio]:checked')?.ariaLabel === arguments[0]", label);
  await waitFor("the choice on the page", () => isChosen("Points of the job"));
  await browser.run("document.querySelector('input[type=radio]:checked').focus()");
  await browser.type(DOWN + DOWN + DOWN);
  await waitFor("the last choice", () => isChosen("Design data"));
  await browser.type(ENTER);
  await waitFor("the key that goes on", () => browser.run("return document.activeElement.innerText.startsWith('F1')"));
  await browser.run("document.querySelector('#keys button').focus()");
  await browser.type(F1);
  await browser.see("Which design?");
  await browser.type(DOWN);
  assert.ok(await browser.run("return !!document.activeElement.closest('#ctrls')"), "the arrow left the key of the last screen");
  await program.act(["Escape"]);
  await browser.see("What do you want to compare with?");
  await browser.type(UP);
  await waitFor("the choice above the one before", () => isChosen("A geometric shape"));
  await program.act(["Escape"], ["Key", 3]);
  await browser.see("Applications", "#title");
});

test("the next question begins at its own main key", async () => {
  await browser.click("Ductwork", ".menu button");
  await browser.see("Pipeline data", "#title");
  await program.act(["Choose", "#1", "Sample site"], ["Toggle", "#2"], ["Key", 0]);
  await browser.see("What do you want to do?");
  await program.act(["Key", 0]);
  await browser.see("Measure the pipeline", "#title");
  await program.act(["Key", 3]);
  await browser.see("Bend", "#title");
  await program.act(["Enter", (await find("Item id")).handle, "B1"], ["Key", 0]);
  await browser.see("Is this a manufactured bend?", "#message");
  await browser.type(TAB + ENTER); // No
  await browser.see("Has the bend several points?", "#message");
  await waitFor("the cursor on the main key", () => browser.run("return document.activeElement.innerText === 'Yes'"));
  await browser.click("Has the bend several points?", "#message-text"); // takes the cursor away
  await browser.type(ENTER);
  await browser.see("press Finish", "#message");
});

test("a question ends with the program, or its answer would lead nowhere", async () => {
  await program.act(["Item", POINTS], ["Key", 1], ["Key", 0]);
  await browser.see("Easting is missing.", "#message:not([hidden])");
  program.child.kill("SIGKILL");
  await browser.see("The program has ended.", "#info");
  assert(await browser.run("return document.querySelector('#message').hidden"));
  await program.restart();
  await browser.open(program.url);
  await browser.getErrors();  // the page that lost its program reported that
});

test("goes on measuring after the power failed", async () => {
  await browser.click("Plumbright", ".menu button");
  await browser.see("Reference point", "#title");
  await browser.type(F1);
  await browser.see("Zenith line", "#title");
  await browser.type(F5);
  await browser.see("Zenith line: automatic", "#title");
  await program.restart("SIGKILL");
  await program.actOnSite(["AimAt", "Zenith"]);
  await browser.open(program.url);
  await browser.getErrors();  // the page that lost its program reported that
  await browser.click("Plumbright", ".menu button");
  await browser.click("Yes");
  await browser.see("E 0.012 m");
  await browser.type(F5);
  await browser.see("Automatic measuring is off.");
  await browser.type(ESCAPE);
  await browser.type(ESCAPE);
  await browser.see("Applications", "#title");
});

test("refuses whoever is not its own page", async () => {
  const { port } = new URL(program.url);
  const ask = (headers) =>
    new Promise((resolve) => {
      const sent = request({ host: "127.0.0.1", port, path: "/act", method: "POST", headers }, (answer) => {
        answer.resume();
        resolve(answer.statusCode);
      });
      sent.end('[["Escape"]]');
    });
  assert.equal(await ask({ Host: "evil.example" }), 403);
  assert.equal(await ask({ Origin: "http://evil.example" }), 403);
  assert.equal(await ask({ "Sec-Fetch-Site": "cross-site", "Sec-Fetch-Dest": "iframe" }), 403);
  assert.notEqual(await ask({ "Sec-Fetch-Site": "cross-site", "Sec-Fetch-Dest": "document" }), 403, "a link");
  assert.notEqual(await ask({ Origin: program.url }), 403);
  // Every address 127.x.y.z is this machine; a server that listens on all addresses would answer here.
  const isOpen = await new Promise((resolve) => {
    const socket = connect(port, "127.0.0.2", () => resolve(true)).on("error", () => resolve(false));
    socket.unref();
  });
  assert.equal(isOpen, false);
});

test("takes long lists of calls, whatever the script says that it sends", async () => {
  const body = JSON.stringify(Array.from({ length: 1000 }, (_, i) => ["PlacePrism", "Far", 5000 + i, 0, 100]));
  const headers = { "Content-Type": "application/x-www-form-urlencoded" };
  assert.equal((await fetch(program.url + "/instruments/act", { method: "POST", headers, body })).status, 200);
  const { prisms } = await (await fetch(program.url + "/instruments")).json();
  assert.equal(prisms.find(({ name }) => name === "Far").e, 5999);
});

test("says in one sentence why it can't start", () => {
  const { port } = new URL(program.url);
  for (const [options, reason] of [
    [["--port", port, "--data", program.folder + "/other"], /in use/],
    [["--port", "0", "--data", program.folder, "--job", "Nowhere"], /job "Nowhere"/],
    [["--port", "0", "--data", program.folder, "Nothing"], /no application "Nothing"/],
  ]) {
    const { status, stderr } = spawnSync(bin, options, { encoding: "utf8", timeout: 60000 });
    assert.equal(status, 1);
    assert.match(stderr, reason);
    assert.equal(stderr.trim().split("\n").length, 1);
  }
});

test("works without errors and on a small screen", async () => {
  await browser.type(ESCAPE);
  await browser.see("Plumbright", ".menu");
  await browser.resize(360, 640);
  assert.ok(await browser.run("return document.documentElement.scrollWidth <= innerWidth"));
  await browser.resize(1000, 720);
  assert.deepEqual(await browser.getErrors(), []);
});
