// VELLOR_BUILD=build/dev [SEED=7] [WALKS=20] [APPLICATION=Farwatch] node --test WalkTest.mjs: two surveyors do the same in two
// jobs that are alike. One of them looks around on the way, loses power, works in another job or another unit in between. That
// must not matter: both read the same on every screen, and their jobs hold the same.
import assert from "node:assert/strict";
import { spawnSync } from "node:child_process";
import { existsSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { test } from "node:test";
import { Program, waitFor } from "./Browser.mjs";
import { makeRandom } from "./Random.mjs";

const bin = join(process.env.VELLOR_BUILD, "bin/vellor");
const firstSeed = Number(process.env.SEED ?? 1);
const walks = Number(process.env.WALKS ?? 1);
// The others depend on what comes in by itself.
const applications = (process.env.APPLICATION ??
  "Athletics Ductwork Fastsoil Girderon Heightrun Layerdrop Occlusio Placewise Plumbright Pulse Quakepin RoadTrial StakeTrial " +
  "Tallybook Tessellon").split(" ");
const STEPS = 25;
const [SETTINGS, F1] = [6, 0];
const isHome = (screen) => !screen.message && screen.items?.some((item) => item.group);
const WITHOUT_TIMES = /\d{4}-\d\d-\d\d|\d\d?[.\/]\d\d?[.\/]\d{2,4}|\d\d?:\d\d(:\d\d)?/g;
const read = (text) => String(text ?? "").replace(WITHOUT_TIMES, "TIME");

class Surveyor {
  async start() {
    this.program = await Program.start(bin);
    await this.setUp();
  }

  /** Distances come at once, so that both are always equally far. */
  async setUp() {
    await this.program.actOnSite(["SetTimes", 0, 0, 0], ["SetNoise", 0, 0, 0]);
  }

  /** Once all that the last call has set going is done; tracking goes on until somebody stops it. */
  getScreen = () => {
    const patience = Date.now() + 2000;
    return waitFor("the screen", async () => {
      const screen = await this.program.getScreen();
      const isMeasuring = !screen.message && screen.keys.some((key) => key?.label === "Stop");
      return !screen.busy && !screen.progress && (!isMeasuring || Date.now() > patience) && screen;
    });
  };

  /** What is refused here has to be refused there, too. */
  async act(call) {
    const { url } = this.program;
    const answer = await fetch(url + "/act", { method: "POST", body: JSON.stringify([call]) });
    return answer.ok ? "" : (await answer.json()).error;
  }

  async leave() {
    for (let screen; !isHome(screen = await this.getScreen());) {
      const yes = screen.message?.keys.findIndex((key) => /^(Yes|OK)$/.test(key?.label));
      await this.act(screen.message ? (yes >= 0 ? ["Key", yes] : ["Escape"]) : ["Escape"]);
    }
  }

  async open(title) {
    const { items } = await waitFor("the applications", async () => {
      const screen = await this.getScreen();
      return isHome(screen) && screen;
    });
    const refused = await this.act(["Item", items.find((item) => item.title === title).id]);
    assert.equal(refused, "");
    await waitFor(title, async () => !isHome(await this.getScreen()));
  }

  async readScreen() {
    const { title, text, message, ctrls, keys } = await this.getScreen();
    const lines = ctrls.filter(({ visible, class: kind }) => visible && kind !== "GeospatialViewCtrl")
      .map(({ label, text, value, selected, rows }) => `${label} ${read(text ?? value)} ${selected ?? ""} ` +
        (rows ?? []).map(({ cells, text, marked }) => read((cells ?? [text]).join(" | ")) + (marked ? " x" : "")).join("\n  "));
    return [title, read(text), read(message?.text), ...lines, "keys " + keys.map((key) => (key?.enabled ? key.label : "")).join(",")].join("\n");
  }

  /** Whatever a job keeps, without times and row numbers. */
  readJobs() {
    const jobs = join(this.program.folder, "Internal/Jobs");
    const files = readdirSync(jobs).sort().map((job) => join(jobs, job, `${job}.job`)).filter(existsSync);
    return read(spawnSync("python3", ["-c", READ_JOBS, ...files], { encoding: "utf8", maxBuffer: 1e9 }).stdout).split("\n");
  }
}

const READ_JOBS = `
import sqlite3, sys
time, run = 8, "3"  # a type of values, a kind of records: an application writes one when it is opened
for file in sys.argv[1:]:
    job = sqlite3.connect("file:" + file + "?mode=ro", uri=True)
    records = {id: [str(kind), name or "", owner] for id, kind, name, owner in job.execute("select id, kind, name, owner from object")}
    for id, key, type, value in job.execute("select object, key, type, value from field order by key"):
        if type != time and isinstance(value, (float, str)):
            records[id].append(key + "=" + (format(value, ".6g") if isinstance(value, float) else value))
    print(file.split("/")[-1])
    print("\\n".join(sorted(" ".join([kind, name, records[owner][1] if owner in records else "", *fields])
                            for kind, name, owner, *fields in records.values() if kind != run or fields)))
`;

const texts = ["1", "2.5", "0.3", "12", "P1", "A"];
/** What a surveyor does who knows what he wants. */
function getCalls({ place, class: kind, state: use, items, rows, rowCount }, pick) {
  if (use < 3) return [];
  switch (kind) {
    case "EditStringCtrl": case "EditValueCtrl": return [["Enter", place, pick(texts)]];
    case "ComboBoxCtrl": return items.length > 0 ? [["Choose", place, pick(items).id]] : [];
    case "CheckBoxCtrl": case "RadioButtonCtrl": return [["Toggle", place]];
    case "ListDynCtrl": case "ListMultiColCtrl": return rows.length > 0 ? [["Choose", place, pick(rows).row]] : [];
    default: return [];
  }
}

function getOffered(screen, pick) {
  const keys = (screen.message ?? screen).keys.flatMap((key, index) => (key?.enabled && index !== SETTINGS ? [["Key", index]] : []));
  if (screen.message) return keys;
  return [["Key", F1], ["Key", F1], ...keys, ["Escape"], ...screen.ctrls.filter(({ visible }) => visible).flatMap((ctrl) => getCalls(ctrl, pick))];
}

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
