// VELLOR_BUILD=build/release node --test DuctworkTest.mjs: a pipeline is recorded with either sensor's plug-in.
import assert from "node:assert/strict";
import { join } from "node:path";
import { test } from "node:test";
import { Program, waitFor } from "./Browser.mjs";

const [F1, F2, F3, F4] = [0, 1, 2, 3];
const ITEM_ID = 102, CODE = 104;

test("the welds of both sensors join the same pipe", async () => {
  const program = await Program.start(join(process.env.VELLOR_BUILD, "bin/vellor"), ["Ductwork"]);
  const key = (index) => program.act(["Key", index]);
  const see = (what, condition) => waitFor(what, async () => {
    const screen = await program.getScreen();
    return condition(screen) && screen;
  });
  const seeTitle = (title) => see(title, (screen) => screen.title === title && !screen.message);
  const getText = ({ ctrls }, label) => ctrls.find((ctrl) => ctrl.label === label)?.text;

  /** The joint ahead of one weld lies behind the next; nobody has measured the ground yet. */
  async function recordWeld(id, behind, ahead, measure) {
    await seeTitle("Measure the pipeline");
    await measure();
    await see("the question about the ground", ({ message }) => message?.number === 8521);
    await program.act(["Answer", 4]);
    await seeTitle("Item");
    await program.act(["Choose", CODE, "WELD"], ["Enter", ITEM_ID, id], ["Choose", 1, "Main line"], ["Enter", 2, behind], ["Enter", 3, ahead]);
    await key(F1);
  }

  try {
    await seeTitle("Pipeline data");
    await program.act(["Choose", "#1", "Sample site"], ["Toggle", "#2"], ["Tab", 1], ["Choose", "#0", "Pipeline"]);
    await key(F1);
    await seeTitle("Ductwork");
    await key(F1);

    await recordWeld("W1", "P1", "P2", async () => {
      await program.actOnSite(["PlacePrism", "Weld", 970, 978.1, 98.6], ["AimAt", "Weld"]);
      await key(F2);
      await program.act(["Tab", 1]);
      const screen = await see("the place on the line", (shown) => getText(shown, "Chainage"));
      assert.equal(getText(screen, "Chainage"), "0+010.000");
      assert.equal(getText(screen, "Offset"), "-0.100");
      assert.equal(getText(screen, "Above the line"), "0.025"); // the line falls by 0.2 m in 80 m
      await key(F3);
    });

    await seeTitle("Measure the pipeline");
    await program.actOnSite(["PlaceRover", 982, 978, 98.6]);
    await fetch(program.url + "/instruments/active", { method: "POST", body: "1" });
    await see("the receiver's screen", ({ ctrls }) => ctrls.some(({ label }) => label === "Antenna height"));
    await recordWeld("W2", "P2", "P3", async () => {
      for (const next of ["Stop", "Store", "Store"]) {
        await key(F1);
        await see(next, ({ keys, message }) => message || keys[F1].label === next);
      }
    });

    await seeTitle("Measure the pipeline");
    await program.act(["Escape"]);
    await seeTitle("Ductwork");
    await program.act(["Toggle", "#3"]);
    await key(F1);
    const { ctrls } = await seeTitle("Welds of the pipeline");
    assert.deepEqual(ctrls[0].rows.map(({ cells }) => cells.slice(1)), [["WELD", "W1", "1"], ["WELD", "W2", "1"]]);
    assert.ok((await program.getScreen()).keys[F4].enabled);
  } finally {
    await program.stop();
  }
});
