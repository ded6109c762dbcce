// VELLOR_BUILD=build/dev [SEED=7] [WALKS=20] [APPLICATION=Farwatch] node --test WalkTest.mjs: two surveyors do the same in two
// jobs that are alike. One of them looks around on the way, loses power, works in another job or another unit in between. That
// must not matter: both read the same on every screen, and their jobs hold the same.
import assert from "node:assert/strict";
import { test } from "node:test";
import { makeRandom } from "./Random.mjs";
import { Surveyor, findApplications, getOffered, isHome, read } from "./Surveyor.mjs";

const firstSeed = Number(process.env.SEED ?? 1);
const walks = Number(process.env.WALKS ?? 1);
const applications = process.env.APPLICATION?.split(" ") ??
  findApplications("Farwatch", "Feedcast", "Quarrant"); // they depend on what comes in by itself
const STEPS = 25;
const [SETTINGS, F1] = [6, 0];

/** What must not matter. Each leaves the screen as it was. */
const within = {
  async "looks at the settings"(surveyor, screen) {
    if (screen.message || screen.keys[SETTINGS]?.label !== "Settings") return;
    await surveyor.act(["Key", SETTINGS]);
    const { turn } = await surveyor.getScreen();
    if (turn !== screen.turn) await surveyor.act(["Escape"]);
  },
  async "looks at the other pages"(surveyor, screen) {
    const active = screen.tabs?.findIndex((tab) => tab.active);
    if (screen.message || !(active >= 0)) return;
    for (const [index, tab] of screen.tabs.entries()) if (tab.visible && !tab.active) await surveyor.act(["Tab", index]);
    await surveyor.act(["Tab", active]);
  },
};
const between = {
  async "loses power"(surveyor) {
    await surveyor.program.restart("SIGKILL");
    await surveyor.setUp();
  },
  async "opens the application and leaves it"(surveyor, application) {
    await surveyor.open(application);
    await surveyor.leave();
  },
  async "works in feet before"(surveyor, application) {
    for (const unit of ["International feet", "Metres"]) {
      await surveyor.open("Units");
      const { items } = (await surveyor.getScreen()).ctrls[0];
      await surveyor.act(["Choose", "#0", items.find(({ text }) => text === unit).id]);
      await surveyor.act(["Key", F1]);
      await surveyor.open(application);
      await surveyor.leave();
    }
  },
  async "works in another job before"(surveyor, application) {
    for (const [from, to] of [["Sample", "Levels"], ["Levels", "Sample"]]) {
      await surveyor.open(from);
      await surveyor.act(["Choose", "#0", to]);
      await surveyor.act(["Key", F1]);
      await surveyor.leave(); // after another coordinate system a job asks for its control job
      await surveyor.open(application);
      await surveyor.leave();
    }
  },
};

const undisturbed = new Surveyor();
const disturbed = new Surveyor();
for (const application of applications) {
  for (let seed = firstSeed; seed < firstSeed + walks; ++seed) {
    // Each in jobs of its own, or what one walk has found would stand in the way of the next.
    test(`${application}: looking around, a power cut, another unit or job change nothing, seed ${seed}`, async (context) => {
      await Promise.all([undisturbed.start(), disturbed.start()]);
      context.after(() => Promise.all([undisturbed.program.stop(), disturbed.program.stop()]));
      const { choose, pick } = makeRandom(seed);
      const done = [];
      const both = (deed) => Promise.all([deed(undisturbed), deed(disturbed)]);
      const compare = async (reader) => {
        let [expected, found] = await both((surveyor) => surveyor[reader]());
        // One may be a moment ahead of the other.
        for (let tries = 0; tries < 20 && String(found) !== String(expected); ++tries) {
          await new Promise((resolve) => setTimeout(resolve, 100));
          [expected, found] = await both((surveyor) => surveyor[reader]());
        }
        assert.deepEqual(found, expected, `SEED=${seed} APPLICATION=${application}\n${done.slice(-(process.env.SEED ? 100 : 12)).join("\n")}`);
      };
      await both((surveyor) => surveyor.leave());
      await both((surveyor) => surveyor.open(application));
      for (let step = 0; step < STEPS; ++step) {
        const screen = await undisturbed.getScreen();
        if (isHome(screen)) {
          const what = pick(Object.keys(between));
          done.push(`(${what})`);
          await between[what](disturbed, application);
          await both((surveyor) => surveyor.open(application));
        } else if (choose(3) === 0) {
          const what = pick(Object.keys(within));
          done.push(`(${what})`);
          await within[what](disturbed, await disturbed.getScreen());
        } else {
          const call = pick(getOffered(screen, pick));
          done.push(`${screen.title}: ${JSON.stringify(call)}`);
          const [one, other] = await both((surveyor) => surveyor.act(call));
          assert.equal(read(other), read(one), done.join("\n"));
        }
        await compare("readScreen");
      }
      await both((surveyor) => surveyor.leave());
      await compare("readJobs");
    });
  }
}
