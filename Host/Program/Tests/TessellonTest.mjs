// VELLOR_BUILD=build/release node --test TessellonTest.mjs: a surveyor inspects the sample building's front.
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { Browser, Program, waitFor } from "./Browser.mjs";

const build = process.env.VELLOR_BUILD;
const pictures = join(build, "pictures");
const F1 = "\uE031";
const F4 = "\uE034";
let program;
let browser;

before(async () => {
  program = await Program.start(join(build, "bin/vellor"));
  browser = await Browser.start();
  await browser.open(program.url);
});
after(async () => {
  await browser?.stop();
  await program?.stop();
});

/** The screen with this title, ready for the next key; long work is done behind the old one or this one. */
async function seeTitle(title) {
  await waitFor(title, async () => {
    const screen = await program.getScreen();
    return screen.title === title && !screen.progress && !screen.busy;
  });
  await browser.see(title, "#title");
}
const getLine = async (label) => (await program.getScreen()).ctrls.find((ctrl) => ctrl.label === label);

async function goOn(title) {
  await browser.type(F1);
  await seeTitle(title);
}

async function openTool(name) {
  await browser.click("Shift", "#keys button");
  await browser.click("Tools", "#keys button");
  await browser.click(name, ".menu button");
}

/** Neither can be opened from within itself or the other. */
async function checkSettingsAndTools(title) {
  const [settings, tools] = [6, 11];
  for (const key of [settings, tools]) {
    await program.act(["Key", key]);
    await waitFor("another screen", async () => (await program.getScreen()).title !== title);
    const { keys } = await program.getScreen();
    assert.deepEqual([keys[settings]?.label, keys[tools]?.label].filter(Boolean), [], `${title}, key ${key}`);
    await program.act(["Escape"]);
    await seeTitle(title);
  }
}

async function chooseScanFront() {
  await browser.click("Front", "#ctrls td");
  await browser.see("☑", "#ctrls");
}

/** The compared point that lies nearest to this place: where it is drawn, in which colour, and what the page says of it. */
async function tapPoint(easting, northing, height) {
  const state = await (await fetch(program.url + "/map/state?ctrl=%230&items=100000")).json();
  const getDistance = ({ points: [[n, e, h]] }) => Math.hypot(e - easting, n - northing, h - height);
  const point = state.items.filter((item) => item.flags === 1 && item.kind === 0)
    .reduce((best, item) => (getDistance(item) < getDistance(best) ? item : best));
  await program.act(["Tap", "#0", { type: 12, id: point.id }]);
  const [red, green, blue] = [1, 3, 5].map((at) => parseInt(point.colour.slice(at, at + 2), 16));
  return { deviation: (await getLine("Deviation")).value, red, green, blue };
}

test("a plane through two corners shows the bulge and the dent of the wall", async () => {
  await browser.click("Tessellon", ".menu button");
  await seeTitle("Reference");
  await program.act(["Key", 6], ["Tab", 4], ["Enter", 19, "20"], ["Key", 0]); // corridor of the design
  await browser.click("A geometric shape", "#ctrls label, #ctrls .label");
  await goOn("Shape");
  await program.act(["Toggle", 27]);
  await goOn("Vertical plane");
  await program.act(["Choose", 2, "B1"], ["Choose", 3, "B2"]);
  await goOn("Points to compare");
  await program.act(["Toggle", 3]);
  await goOn("Choose scans");
  await chooseScanFront();
  await goOn("Colour scale");
  await goOn("What is compared");
  await goOn("Comparison");

  // The wall bulges 30 mm to the south, 6 m from B1, and has a dent of 20 mm at 14 m. The plane's positive side is north.
  const bulge = await tapPoint(1035.93, 1020.91, 103.5);
  assert.ok(Math.abs(bulge.deviation + 0.03) < 0.002, `bulge ${bulge.deviation}`);
  assert.ok(bulge.blue > bulge.green && bulge.red === 0);
  const dent = await tapPoint(1043.82, 1022.21, 102.5);
  assert.ok(Math.abs(dent.deviation - 0.02) < 0.002, `dent ${dent.deviation}`);
  assert.ok(dent.red > dent.green && dent.blue === 0);
  await browser.see("0.02", "#ctrls");
  assert.equal((await getLine("Chainage"))?.visible, false, "the sample road passes 38 m beside the wall");
  await browser.takePicture(pictures, "tessellon");
  await browser.click("Colour scale", "#tabs button");
  await browser.see("-0.040 m", ".drawing");
  await checkSettingsAndTools("Comparison");
});

test("the instruments' plugs decide whether one can measure", async () => {
  const seeMeasureKey = (isThere) => waitFor(`F4 ${isThere}`, async () =>
    ((await program.getScreen()).keys[3]?.label === "Measure") === isThere);
  await program.actOnSite(["Connect", 1, false], ["Connect", 2, false]);
  await seeMeasureKey(false);
  await program.actOnSite(["Connect", 1, true], ["Connect", 2, true]);
  await seeMeasureKey(true);
});

test("the question whether to end stands over the results", async () => {
  await browser.type(F1);
  await browser.see("End the inspection?", "#message");
  assert.equal(await browser.getText("#title"), "Comparison");
  assert.notEqual(await browser.getText("#ctrls"), "");
  await browser.click("No", "#message button");
  await seeTitle("Comparison");
});

test("the first report is a page, and it can be had as plain XML", async () => {
  await openTool("Report");
  await seeTitle("Report");
  await browser.see("Page for the browser");
  await browser.type(F1);
  await browser.see("The report is written");
  await browser.click("Yes", "#message button");
  await program.act(["Choose", 77, "-----"]);
  await browser.see("as XML");
  await browser.type(F1);
  await browser.see("The report is written");
  await browser.click("No", "#message button");
  await seeTitle("Comparison");
  const report = readFileSync(join(program.folder, "Internal/Data/Sample.xml"), "utf8");
  assert.match(report, /<PointCloudInfo name="Front"/);
  assert.match(report, /calculatedPointCount="48400"/);
  const page = readFileSync(join(program.folder, "Internal/Data/Sample.html"), "utf8");
  assert.match(page, /<th>Points compared<\/th>\s*<td>48400<\/td>/);
  assert.match(page, /data:image\/png;base64,/);
});

test("a point measured before the power failed is in the job, and so is the choice of the plane", async () => {
  await browser.type(F4);
  await seeTitle("Measure and compare");
  await browser.type(F1);
  await browser.seeNotice("Deviation of point 1: ");
  await program.restart("SIGKILL");
  await browser.open(program.url);
  await browser.getErrors();  // the page that lost its program reported that
  await browser.click("Tessellon", ".menu button");
  await seeTitle("Reference");
  await goOn("Shape");
  await goOn("Vertical plane");
  await program.act(["Tab", 0]);
  assert.deepEqual([(await getLine("First point")).text, (await getLine("Second point")).text], ["B1", "B2"]);
  await goOn("Points to compare");
  await program.act(["Toggle", 5]);
  await goOn("Choose points");
  const { ctrls } = await program.getScreen();
  assert.ok(ctrls[0].rows.some((row) => row.cells[0] === "1"));
  await program.act(["Escape"], ["Escape"], ["Escape"]);
  await seeTitle("Reference");
});

test("a scan becomes a mesh, and sections are cut through it", async () => {
  await program.act(["Toggle", 2]);
  await goOn("Choose scans: Sample design");
  if (!(await program.getScreen()).ctrls[0].rows[0].marked) await chooseScanFront();
  await goOn("Points to compare");
  await program.act(["Toggle", 3]);
  await goOn("Choose scans");
  if (!(await program.getScreen()).ctrls[0].rows[0].marked) await chooseScanFront();
  await goOn("Colour scale");
  await goOn("What is compared");
  await goOn("Comparison");
  await openTool("Cross sections");
  await seeTitle("Axis");
  await program.act(["Tab", 0]);
  await program.act(["Choose", 2, "B1"], ["Choose", 3, "B2"]);
  await goOn("Sections");
  await goOn("Cross sections");
  await browser.see("0+000.000", "#ctrls");
  await browser.click("Next", "#keys button");
  await browser.see("0+010.000", "#ctrls");
  await browser.takePicture(pictures, "tessellon-sections");
  await checkSettingsAndTools("Cross sections");
  assert.deepEqual(await browser.getErrors(), []);
});
