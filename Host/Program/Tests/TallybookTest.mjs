// VELLOR_BUILD=build/release node --test TallybookTest.mjs: a surveyor records items with both instruments.
import assert from "node:assert/strict";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { Program, waitFor } from "./Browser.mjs";

const [F1, F3, F4, SHIFT_F4] = [0, 2, 3, 9];
const [RECEIVER, TOTAL_STATION] = ["1", "2"];
const [ITEM_ID, POLE, HEIGHT, PAINT] = [102, 1, 2, 3];
let program;

before(async () => { program = await Program.start(join(process.env.VELLOR_BUILD, "bin/vellor"), ["Tallybook"]); });
after(() => program?.stop());

const seeTitle = (title) => waitFor(title, async () => (await program.getScreen()).title === title);
const seeKey = (label) => waitFor(label, async () => (await program.getScreen()).keys[F1]?.label === label);
const getLine = async (id) => (await program.getScreen()).ctrls.find((ctrl) => ctrl.id === id);
const use = (instrument) => fetch(program.url + "/instruments/active", { method: "POST", body: instrument });

test("an item found in the data file is measured with the total station", async () => {
  await seeTitle("Code data");
  await program.act(["Choose", "#1", "Sample site"], ["Toggle", "#2"], ["Choose", "#3", "Sample site"], ["Choose", "#4", 1], ["Key", F1]);
  await seeTitle("Tallybook");
  await use(TOTAL_STATION);
  await program.act(["Key", F1]);
  await seeTitle("Measure items");
  await fetch(program.url + "/instruments/act", { method: "POST", body: '[["AimAt", "T1"]]' });
  await program.act(["Key", F1]);
  await seeTitle("Item");
  await program.act(["Enter", ITEM_ID, "L2"]);
  assert.equal((await getLine(HEIGHT)).text, "10 m");
  await program.act(["Choose", POLE, "Wood"]);
  assert.deepEqual((await getLine(HEIGHT)).items.map((item) => item.text), ["-----", "6 m", "8 m"]);
  assert.equal((await getLine(PAINT)).visible, false);
  await program.act(["Choose", HEIGHT, "8 m"], ["Key", F1]);
  await seeTitle("Measure items");
});

test("nothing measured is told once, and a place is shared only when nothing is being measured", async () => {
  await program.act(["Key", F3]);
  assert.equal((await program.getScreen()).message.number, 261);
  await program.act(["Key", F4]);
  assert.equal((await program.getScreen()).message, null);
  await program.actOnSite(["SetTimes", 600, 600, 1]); // measures until it is stopped, however busy the machine is
  await program.act(["Key", F1]);
  await seeKey("Stop");
  await assert.rejects(program.act(["Key", SHIFT_F4]), /disabled/);
  await program.act(["Key", F1]); // stops
  await seeKey("Measure");
});

test("two more stand at the same place", async () => {
  await program.act(["Key", SHIFT_F4]);
  await program.act(["Key", F4]);
  await seeTitle("Item at the same place");
  await program.act(["Key", F1], ["Key", F1], ["Escape"]);
  await seeTitle("Measure items");
});

test("the receiver takes over when it is chosen", async () => {
  await use(RECEIVER);
  await seeKey("Measure");
  await waitFor("a position", async () => (await getLine(245))?.text);
  await program.act(["Key", F1]);
  await seeKey("Stop");
  await program.act(["Key", F1]);
  await seeKey("Store");
  await program.act(["Key", F1]);
  await seeTitle("Item");
  await program.act(["Enter", ITEM_ID, "N1"], ["Key", F1]);
  await seeTitle("Measure items");
});

test("all are in the list, each with a point of its own", async () => {
  await program.act(["Escape"]);
  await program.act(["Toggle", "#2"], ["Key", F1]);
  await seeTitle("Items of the job");
  const rows = (await program.getScreen()).ctrls[0].rows.map((row) => row.cells);
  assert.deepEqual(rows.map(([, code, item]) => `${code} ${item}`), ["LAMP L2", "LAMP L3", "LAMP L4", "SIGN N1"]);
  assert.equal(new Set(rows.map(([point]) => point)).size, 4);
});
