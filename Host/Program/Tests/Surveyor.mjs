import assert from "node:assert/strict";
import { spawnSync } from "node:child_process";
import { existsSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { Program, waitFor } from "./Browser.mjs";

const bin = join(process.env.VELLOR_BUILD, "bin/vellor");
const [SETTINGS, F1] = [6, 0];
export const isHome = (screen) => !screen.message && screen.items?.some((item) => item.group);
const WITHOUT_TIMES = /\d{4}-\d\d-\d\d|\d\d?[.\/]\d\d?[.\/]\d{2,4}|\d\d?:\d\d(:\d\d)?/g;
export const read = (text) => String(text ?? "").replace(WITHOUT_TIMES, "TIME");

/** All that are built, but for these. */
export const findApplications = (...without) =>
  readdirSync(join(process.env.VELLOR_BUILD, "applications")).filter((file) => file.endsWith(".application"))
    .map((file) => file.split(".")[0]).filter((name) => !without.includes(name)).sort();

/** Who works with a program of his own, as the tests of walks have him do. */
export class Surveyor {
  /** @param patience milliseconds that a screen gets to end its measurement */
  constructor(patience = 2000) {
    this.patience = patience;
  }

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
    const patience = Date.now() + this.patience;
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

  /** Some don't open without an instrument. */
  async choose(title) {
    const { items } = await waitFor("the applications", async () => {
      const screen = await this.getScreen();
      return isHome(screen) && screen;
    });
    const refused = await this.act(["Item", items.find((item) => item.title === title).id]);
    assert.equal(refused, "");
  }

  async open(title) {
    await this.choose(title);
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

export function getOffered(screen, pick) {
  const keys = (screen.message ?? screen).keys.flatMap((key, index) => (key?.enabled && index !== SETTINGS ? [["Key", index]] : []));
  if (screen.message) return keys;
  return [["Key", F1], ["Key", F1], ...keys, ["Escape"], ...screen.ctrls.filter(({ visible }) => visible).flatMap((ctrl) => getCalls(ctrl, pick))];
}
