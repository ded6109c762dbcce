// VELLOR_BUILD=build/release node --test MapTest.mjs: the map of a survey screen under mouse and finger.
import assert from "node:assert/strict";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { Browser, Program, sleep, waitFor } from "./Browser.mjs";

const build = process.env.VELLOR_BUILD;
let program;
let browser;

before(async () => {
  program = await Program.start(join(build, "bin/vellor"), ["Pulse"]);
  browser = await Browser.start();
  await browser.open(program.url);
  await browser.click("Map", "#tabs button");
  await browser.see("B1", ".map");
});
after(async () => {
  await browser?.stop();
  await program?.stop();
});

const getState = async () => {
  const { ctrls } = await program.getScreen();
  const { place } = ctrls.find((ctrl) => ctrl.class === "GeospatialViewCtrl");
  return (await fetch(`${program.url}/map/state?ctrl=${encodeURIComponent(place)}&items=0`)).json();
};

/** Where this point of the site is on the page. */
async function find(east, north) {
  const { window } = await getState();
  const box = await browser.run("const { x, y } = document.querySelector('.map').getBoundingClientRect(); return { x, y }");
  return [Math.round(box.x + (east - window.left) * window.scale), Math.round(box.y + (window.top - north) * window.scale)];
}

/** Presses at the first place and lets go at the last. */
const drag = (button, ...places) =>
  browser.perform({
    type: "pointer", id: "mouse", parameters: { pointerType: "mouse" },
    actions: places.flatMap(([x, y], index) => [
      { type: "pointerMove", x, y, duration: 20 }, ...(index === 0 ? [{ type: "pointerDown", button }] : []),
    ]).concat({ type: "pointerUp", button }),
  });

/** Fingers on the map, each with the places that it goes through in the same steps. */
const touch = (...fingers) =>
  browser.perform(...fingers.map((places, index) => ({
    type: "pointer", id: "finger" + index, parameters: { pointerType: "touch" },
    actions: places.flatMap(([x, y], step) => [
      { type: "pointerMove", x, y, duration: step === 0 ? 0 : 50 }, ...(step === 0 ? [{ type: "pointerDown", button: 0 }] : []),
    ]).concat({ type: "pointerUp", button: 0 }),
  })));

const [TAB, ESCAPE, SHIFT, ENTER, UP, RIGHT, DOWN] = ["\uE004", "\uE00C", "\uE008", "\uE007", "\uE013", "\uE014", "\uE015"];
const holdShift = (...keys) => browser.perform({ type: "key", id: "keyboard", actions: [
  { type: "keyDown", value: SHIFT }, ...keys.flatMap((value) => [{ type: "keyDown", value }, { type: "keyUp", value }]),
  { type: "keyUp", value: SHIFT }] });
const getCursor = () => browser.run("return document.activeElement.ariaLabel ?? document.activeElement.innerText");

const isNear = (place, wanted) => place.every((value, axis) => Math.abs(value - wanted[axis]) <= 1.5);

test("moves with the finger, and only then", async () => {
  const [x, y] = await find(1000, 1000);
  await drag(0, [x, y], [x + 30, y + 10], [x + 100, y + 50]);
  const isAt = async (wanted) => (await find(1000, 1000)).every((value, axis) => Math.abs(value - wanted[axis]) <= 1);
  await waitFor("the map to move", () => isAt([x + 100, y + 50]));
  await drag(0, [x, y], [x + 3, y + 2]);
  await sleep(500);
  assert.ok(await isAt([x + 100, y + 50]));
  assert.equal(await browser.run("return document.querySelector('.map > .ground').style.transform"), "");
});

test("moves and zooms by the keyboard, and is never blank meanwhile", async () => {
  const getLeft = () => browser.run("return document.querySelector('.map > .ground').dataset.left");
  const moved = await getLeft();
  await browser.click("⌂", ".map button");
  await waitFor("the whole map", async () => (await getLeft()) !== moved);
  await browser.run(`
    document.querySelector(".map").focus();
    window.blanks = 0;
    const look = () => {
      const [drawing] = document.querySelectorAll(".map > .ground:not(.coming)");
      if (!drawing?.textContent.includes("B1")) window.blanks += 1;
      window.frame = requestAnimationFrame(look);
    };
    look();`);
  const { window: before } = await getState();
  const { width, height } = await browser.run("const { width, height } = document.querySelector('.map').getBoundingClientRect(); return { width, height }");
  await browser.type("+-+");
  await holdShift(RIGHT, UP);
  const metres = (pixels) => pixels / 4 / before.scale / 2;
  const middle = ({ left, top, scale }) => [left + (width - 64) / 2 / scale, top - height / 2 / scale];
  const wanted = [middle(before)[0] + metres(width), middle(before)[1] + metres(height)];
  await waitFor("the map to follow", async () => {
    const { window: after } = await getState();
    return Math.abs(after.scale / before.scale - 2) < 0.001 && isNear(middle(after).map((at) => at * after.scale), wanted.map((at) => at * after.scale));
  });
  assert.equal(await browser.run("cancelAnimationFrame(window.frame); return window.blanks"), 0);
  await browser.click("⌂", ".map button");
  await browser.see("B1", ".map");
});

test("shows what the surveyor chooses", async () => {
  await browser.click("☰", ".map button");
  await browser.click("Points", ".settings button");
  await waitFor("the points to go", async () => !(await browser.getText(".map")).includes("B1"));
  await browser.click("Points", ".settings button");
  await browser.see("B1", ".map");
  await browser.click("☰", ".map button");
  assert.equal(await browser.run("return document.querySelector('.settings')"), null);
});

test("what the keyboard has opened on the map it leads through and closes, and the screen stays", async () => {
  const { title } = await program.getScreen();
  await browser.run("document.querySelector('.map [title^=Views]').focus()");
  await browser.type(ENTER + DOWN);
  assert.equal(await getCursor(), "Points");
  await browser.type(ENTER);
  await waitFor("the points to go", async () => !(await browser.getText(".map")).includes("B1"));
  assert.equal(await getCursor(), "Points");
  await browser.type(ENTER + ESCAPE);
  await browser.see("B1", ".map");
  assert.equal(await browser.run("return document.querySelector('.settings')"), null);
  assert.equal((await program.getScreen()).title, title);
  assert.equal(await getCursor(), "Map");
});

test("zooms around the place under the mouse", async () => {
  const before = (await getState()).window.scale;
  const [x, y] = await find(1010, 1010);
  await browser.perform({ type: "wheel", id: "wheel", actions: [{ type: "scroll", x, y, deltaX: 0, deltaY: -100 }] });
  await waitFor("the map to zoom", async () => (await getState()).window.scale > before * 1.4);
  const after = await find(1010, 1010);
  assert.ok(Math.hypot(after[0] - x, after[1] - y) <= 2, `${after} instead of ${[x, y]}`);
  assert.deepEqual(await browser.getErrors(), []);
});

test("a map alone is as high as the screen of a controller", async () => {
  await browser.resize(640, 480);
  await waitFor("the map to fit", () => browser.run(
    "const screen = document.querySelector('#screen'); return innerHeight === 480 && screen.scrollHeight === screen.clientHeight"));
  await browser.resize(1000, 720);
});

test("a finger that rests opens the menu and chooses nothing in it", async () => {
  const other = await Program.start(join(build, "bin/vellor"), ["Girderon"]);
  try {
    for (const [title, ...calls] of [
      ["Jobs"], ["Choose a task", ["Key", 0]], ["Girderon", ["Item", 1], ["Key", 0]], ["Measure the corners", ["Toggle", 1], ["Key", 0]],
    ]) {
      if (calls.length > 0) await other.act(...calls);
      await waitFor(title, async () => (await other.getScreen()).title === title);
    }
    await browser.open(other.url);
    await browser.see("T1", ".map");
    const { x, y, width, height } = await browser.run("return document.querySelector('.map').getBoundingClientRect().toJSON()");
    const middle = [Math.round(x + width / 2), Math.round(y + height / 2)];
    await touch(Array(17).fill(middle)); // 0.8 s
    await browser.see("Turn to here", ".map .context");
    await sleep(300);
    await browser.see("Turn to here", ".map .context");
    await browser.type(ESCAPE);
    assert.equal(await browser.run("return document.querySelector('.map .context')"), null);
  } finally {
    await other.stop();
  }
});

test("the keyboard begins with the fields beside a map, and the arrows lead over it", async () => {
  const stakeout = await Program.start(join(build, "bin/vellor"), ["StakeTrial"]);
  try {
    await browser.open(stakeout.url);
    await browser.click("With the total station", ".menu button");
    await browser.see("S1", ".map");
    for (const [key, reached] of [[TAB, "Point"], [UP, "Map"], [DOWN, "Point"]]) {
      await browser.type(key);
      assert.equal(await getCursor(), reached);
    }
  } finally {
    await stakeout.stop();
  }
});

// The last one: after two fingers the driver sends no touch any more.
test("what two fingers have taken hold of stays below them", async () => {
  await browser.open(program.url);
  await browser.see("B1", ".map");
  const { window: { scale } } = await getState();
  const [west, east] = [await find(995, 1000), await find(1005, 1000)];
  const [left, right] = [[west[0] - 60, west[1] + 40], [east[0] + 20, east[1] + 40]];
  await touch([west, [west[0] - 20, west[1] + 10], left], [east, [east[0] + 5, east[1] + 10], right]);
  await waitFor("the map to follow", async () => isNear(await find(995, 1000), left) && isNear(await find(1005, 1000), right));
  const zoomed = (await getState()).window.scale / scale;
  assert.ok(Math.abs(zoomed - (right[0] - left[0]) / (east[0] - west[0])) < 0.02, `zoomed by ${zoomed}`);
});
