// VELLOR_BUILD=build/release node --test SiteTest.mjs: what a person does with the simulated site beside the screen.
import assert from "node:assert/strict";
import { spawnSync } from "node:child_process";
import { closeSync, constants, openSync, readSync, writeSync } from "node:fs";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { Browser, Program, waitFor } from "./Browser.mjs";

const build = process.env.VELLOR_BUILD;
const UP = "\uE013";
const F1 = "\uE031";
let program;
let browser;

before(async () => {
  program = await Program.start(join(build, "bin/vellor"), ["--line"]);
  browser = await Browser.start(1280, 800);
  await browser.open(program.url);
  await browser.click("Site");
  await browser.see("GNSS rover", "#site");
});
after(async () => {
  await browser?.stop();
  await program?.stop();
});

const getSite = async () => (await fetch(program.url + "/instruments")).json();
const getPrism = async (name) => (await getSite()).prisms.find((prism) => prism.name === name);
const getMiddle = (thing) => browser.run(
  "const box = document.querySelector(`#site [data-thing='${arguments[0]}']`).getBoundingClientRect();" +
  "return { x: Math.round(box.x + box.width / 2), y: Math.round(box.y + box.height / 2) }", thing);

async function drag(thing, pointerType, right, down, steps = [0.3, 0.7, 1]) {
  const { x, y } = await getMiddle(thing);
  const move = (share) => ({ type: "pointerMove", duration: 0, x: Math.round(x + right * share), y: Math.round(y + down * share) });
  const pause = { type: "pause", duration: 60 };
  const actions = [
    move(0), { type: "pointerDown", button: 0 }, ...steps.flatMap((share) => [move(share), pause]), { type: "pointerUp", button: 0 },
  ];
  await browser.perform({ type: "pointer", id: pointerType, parameters: { pointerType }, actions });
  return { x: x + right, y: y + down };
}

test("things go where they are dragged, and by millimetres where they are sent", async () => {
  for (const [thing, pointer, right, down] of [["T1", "mouse", 40, -30], ["T3", "touch", 50, 20], ["rover", "touch", 30, 30]]) {
    const dropped = await drag(thing, pointer, right, down);
    await waitFor(`${thing} at its new place`, async () => {
      const { x, y } = await getMiddle(thing);
      return Math.hypot(x - dropped.x, y - dropped.y) < 3;
    });
  }
  const { rover } = await getSite();
  const rod = await getPrism("Rod");
  assert.ok(Math.hypot(rod.e - rover.e, rod.n - rover.n) < 1e-6, "the prism on the pole stayed behind");

  await browser.click("T1", "#site .names button");
  await browser.click("1 mm", "#site .steps button");
  const before = await getPrism("T1");
  await browser.run("document.querySelector('#site .plan svg').focus()");
  await browser.type(UP + UP);
  await waitFor("two steps", async () => Math.abs((await getPrism("T1")).n - before.n - 0.002) < 1e-6);

  const getBearing = async () => (await getSite()).telescope.bearing;
  const aimed = await getBearing();
  await drag("telescope", "mouse", -60, 0, [1]); // turns once
  const bearing = await waitFor("the telescope to follow", async () => {
    const turned = await getBearing();
    return turned !== aimed && turned;
  });
  await browser.click("Telescope", "#site .names button");
  await browser.click("10 gon", "#site .steps button");
  await browser.click("Right", "#site .pad button");
  await waitFor("the telescope to turn", async () =>
    Math.abs(Math.sin((await getBearing()) - bearing) - Math.sin(Math.PI / 20)) < 1e-9);
  assert.doesNotMatch(await browser.getText("#site"), /null|undefined|NaN/);
});

test("what can be put on the site stands there, and a rod is carried in one piece", async () => {
  const scenes = Object.entries(await (await fetch(program.url + "/site-scenes.json")).json());
  for (const [, calls] of scenes) await program.actOnSite(...calls);
  const { prisms } = await getSite();
  for (const [name, calls] of scenes) assert.ok(calls.every((call) => prisms.some((prism) => prism.name === call[1])), name);
  await browser.click("Hidden rod", "#site .names button");
  await browser.run(`const list = document.querySelector("#site select");
    list.value = "Hidden point B"; list.dispatchEvent(new Event("change"));`);
  await waitFor("the rod at the other point", async () => Math.abs((await getPrism("Hidden rod/R1")).e - 1024.8) < 1e-6);
  assert.ok(Math.abs((await getPrism("Hidden rod/R3")).h - 101.496) < 1e-6);
});

test("the function keys work on the screen after a click beside it", async () => {
  await program.act(["Item", (await program.getScreen()).items[0].id]);
  await browser.see("Jobs", "#title");
  await browser.click("T1", "#site .names button");
  await browser.click("Aim at it", "#site button");
  await browser.type(F1);
  await browser.see("Applications", "#title");
});

test("a prism drifts while a day passes", async () => {
  await program.actOnSite(["PlacePrism", "T2", 985, 1051, 103.4]);
  await browser.click("T2", "#site .names button");
  await browser.click("Drifts 5 mm a day", "#site button");
  const { clock } = await getSite();
  await browser.click("A day", "#site button");
  await waitFor("the next day", async () => (await getSite()).clock - clock > 86_400_000);
  assert.ok(Math.abs((await getPrism("T2")).e - 985.005) < 0.0002);
});

test("the line is drained, shown and acknowledged", async () => {
  const { port } = (await getSite()).line;
  const refused = await fetch(program.url + "/instruments/line/send", { method: "POST", body: '"lost"' });
  assert.equal(refused.status, 409);
  const line = openSync(port, constants.O_RDWR | constants.O_NOCTTY | constants.O_NONBLOCK);
  try {
    assert.equal(spawnSync("stty", ["-F", port, "raw", "-echo"]).status, 0);
    const read = () => {
      const buffer = Buffer.alloc(1000);
      try {
        return buffer.toString("latin1", 0, readSync(line, buffer));
      } catch {
        return "";
      }
    };
    writeSync(line, "%FWR,4,7:3*00\r\n\x02  7.50\x03\r\n");
    assert.equal(await waitFor("the acknowledgement", read), "%FWR,1,7:4,0*57\r\n");
    await browser.see("7.50", "#site .scoreboard");
    await browser.see("%FWR,4,7:3*00", "#site .line-log");
    for (const text of [...Array(100).fill("x".repeat(999)), "the last"]) await waitFor("room on the line", () => {
      try {
        return writeSync(line, text + "\n") === text.length + 1;
      } catch {
        return false;
      }
    });
    await browser.see("the last", "#site .line-log"); // until then they push the form down
    await browser.run("document.querySelector('#site form input').value = 'hello'");
    await browser.click("Send", "#site form button");
    assert.equal(await waitFor("what was typed", read), "hello\r\n");
  } finally {
    closeSync(line);
  }
});

test("the instrument starts again with its site, its setup and the application", async () => {
  await program.actOnSite(["PlacePrism", "T2", 985, 1051, 103.4], ["PlacePrism", "New", 1001, 1002, 103],
    ["Carry", "station", 0.005, 0]);
  const measure = async () => {
    await browser.see("the station");
    await browser.type(F1);
    await browser.see("Zenith line", "#title");
    await browser.type(F1);
    return waitFor("the deviation", async () => /[EW] 0\.\d+ m/.exec(await browser.getText("#screen"))?.[0]);
  };
  await program.actOnSite(["AimAt", "Zenith"]);
  await browser.click("Plumbright", ".menu button");
  const measured = await measure();
  const site = await getSite();

  assert.ok((await fetch(program.url + "/instruments/restart", { method: "POST" })).ok);
  await waitFor("the program to start again", async () => {
    const screen = await program.getScreen().catch(() => null);
    return screen?.application === 15018 && screen.title !== "Zenith line";
  });
  assert.deepEqual((await getSite()).prisms, site.prisms);
  assert.equal(await measure(), measured);
});
