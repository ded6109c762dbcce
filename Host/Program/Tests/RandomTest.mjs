// VELLOR_BUILD=build/sanitize [SEED=7] [STEPS=5000] [APPLICATION=Farwatch] node --test RandomTest.mjs: somebody presses whatever
// the screens offer, while prisms move, the instrument falls silent, the card with the job is taken out and put in again and
// the battery falls out.
import assert from "node:assert/strict";
import { cpSync, existsSync, mkdtempSync, readFileSync, renameSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { Program } from "./Browser.mjs";
import { makeRandom } from "./Random.mjs";
import { findApplications } from "./Surveyor.mjs";

const bin = join(process.env.VELLOR_BUILD, "bin/vellor");
const seed = Number(process.env.SEED ?? 1);
const steps = Number(process.env.STEPS ?? 120);
const applications = process.env.APPLICATION?.split(" ") ??
  findApplications("Feedcast", "Quarrant"); // they depend on the other end
const texts = ["", "0", "-1", "1", "1,5", "0.001", "1e300", "99999999999", "361", "Größe", "ü".repeat(300), "a/b", "%s%n", "T1", "\t"];
const prisms = ["T1", "T2", "T3", "Zenith"];
const tried = new Map();

const state = mkdtempSync(join(tmpdir(), "vellor-state-"));
let program;
const { choose, pick } = makeRandom(seed);

/** What is refused counts as an answer, silence does not. */
const post = async (path, body) => {
  return (await fetch(program.url + path, { method: "POST", body: JSON.stringify(body), signal: AbortSignal.timeout(60000) })).text();
};
const isHome = (screen) => !screen.message && screen.items?.some((item) => item.group);

function getCalls({ place, class: kind, state: use, items, rows, rowCount, marking }) {
  if (use < 3) return [];
  switch (kind) {
    case "EditStringCtrl": case "EditValueCtrl": return [["Enter", place, pick(texts)]];
    case "ComboBoxCtrl": return items.length > 0 ? [["Choose", place, pick(items).id]] : [];
    case "ComboBoxDynCtrl": return [["Open", place], ...(rowCount > 0 ? [["Choose", place, choose(rowCount)]] : [])];
    case "CheckBoxCtrl": case "RadioButtonCtrl": return [["Toggle", place]];
    case "ListDynCtrl": case "ListMultiColCtrl":
      return rows.length > 0 ? ["Choose", "Confirm", ...(marking ? ["Mark"] : [])].map((call) => [call, place, pick(rows).row]) : [];
    case "GeospatialViewCtrl":
      return [["Tap", place, 980 + choose(80), 980 + choose(80)], ["OpenContextMenu", place, 1000, 1000],
        ["ChooseMenuEntry", place, choose(14)]];
    default: return [];
  }
}

function getOffered(screen) {
  const keys = (screen.message ?? screen).keys.flatMap((key, index) => (key?.enabled ? [["Key", index]] : []));
  if (screen.message) return [...keys, ["Escape"]];
  return [...keys, ...keys, ["Escape"], ...(screen.items ?? []).map(({ id }) => ["Item", id]),
    ...(screen.tabs ?? []).map((_, index) => ["Tab", index]), ...screen.ctrls.filter(({ visible }) => visible).flatMap(getCalls)];
}

/** The least tried of three gets further than chance does. */
function pickCall(screen) {
  const offered = getOffered(screen);
  const calls = [pick(offered), pick(offered), pick(offered)].map((call) => ({ call, name: `${screen.title}${call.slice(0, 2)}` }));
  const { call, name } = calls.reduce((a, b) => ((tried.get(b.name) ?? 0) < (tried.get(a.name) ?? 0) ? b : a));
  tried.set(name, (tried.get(name) ?? 0) + 1);
  return call;
}

const moveSite = () => pick([
  () => post("/instruments/act", [["AimAt", pick(prisms)]]),
  () => post("/instruments/act", [["AimAt", pick(prisms)]]),
  () => post("/instruments/act", [["Carry", pick([...prisms, "station", "rover"]), choose(100) / 1000, 0, 0]]),
  () => post("/instruments/act", [["Fail", 3]]),
  () => post("/instruments/act", [["Connect", 1 + choose(2), choose(2) > 0]]),
  () => post("/instruments/active", 1 + choose(2)),
  () => post("/instruments/controller", { sdCard: choose(4) > 0 }),
  () => post("/instruments/time", 60),
])();

/** Into the job on the card, the instrument ready. */
async function begin(application) {
  await post("/instruments/act", [["Connect", 2], ["Fail", 0], ["SetTimes", 0.02, 0.02, 0.02]]);
  await post("/instruments/controller", { sdCard: true });
  await post("/instruments/active", 2);
  const { items } = await program.getScreen();
  await post("/act", [["Item", items.find(({ text }) => /close a job|Not found/.test(text)).id], ["Choose", "#0", "Card"], ["Key", 0]]);
  await post("/act", [["Item", items.find(({ title }) => title === application).id]]);
}

before(async () => {
  process.env.XDG_STATE_HOME = state;
  program = await Program.start(bin);
  await post("/instruments/controller", { sdCard: true });
  const card = join(program.folder, "SDCard/Jobs/Card");
  cpSync(join(program.folder, "Internal/Jobs/Sample"), card, { recursive: true });
  renameSync(join(card, "Sample.job"), join(card, "Card.job"));
});

after(async () => {
  await program.stop();
  const file = join(state, "vellor/vellor.log");
  const reports = existsSync(file) ? readFileSync(file, "utf8").match(/(Failed: |Exception ).*/g) : [];
  rmSync(state, { recursive: true });
  // They depend on the moment, so only who searches for them is told.
  if (process.env.SEED) assert.deepEqual([...new Set(reports)], []);
});

for (const application of applications) {
  test(`${application} bears whatever is pressed`, async () => {
    const done = [];
    try {
      for (let step = 0; step < steps; ++step) {
        const screen = await program.getScreen();
        if (isHome(screen)) {
          await begin(application);
        } else if (choose(8) === 0) {
          await moveSite();
        } else {
          const call = pickCall(screen);
          const isKilled = choose(1000) === 0;
          done.push(`${screen.title}: ${JSON.stringify(call)}${isKilled ? ", killed" : ""}`);
          const answer = post("/act", [call]);
          if (isKilled) {
            answer.catch(() => {});
            await program.restart("SIGKILL");
          } else {
            await answer;
          }
        }
      }
      // There is a way out of every screen.
      const end = Date.now() + 60000;
      let last = "";
      for (let screen; !isHome(screen = await program.getScreen());) {
        assert.ok(Date.now() < end, `no way out of "${screen.title}" ${screen.message?.text ?? ""} ${screen.busy ? "busy" : ""} ${last}`);
        last = await post("/act", [screen.message ? pick(getOffered(screen)) : ["Escape"]]);
      }
    } catch (error) {
      error.message += `\nSEED=${seed}, last of all:\n${done.slice(-15).join("\n")}`;
      throw error;
    }
  });
}
