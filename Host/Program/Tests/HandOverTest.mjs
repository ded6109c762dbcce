// VELLOR_BUILD=build/dev [SEED=7] [WALKS=20] node --test HandOverTest.mjs: a surveyor goes from one application to the next, in
// any order. He leaves them in the middle of something, by a power cut or with the cable out, and opens some while the
// instrument is off. Whatever they did with it: he finds the prism and the prism height that he chose last, and what he measured
// lies where it stands.
// And a mark has one place for all applications, whoever measured it, whatever was typed.
import assert from "node:assert/strict";
import { test } from "node:test";
import { waitFor } from "./Browser.mjs";
import { makeRandom } from "./Random.mjs";
import { Surveyor, findApplications, getOffered, isHome } from "./Surveyor.mjs";

const firstSeed = Number(process.env.SEED ?? 1);
const walks = Number(process.env.WALKS ?? 3);
const VISITS = 8;
const STEPS = 6;
const TOTAL_STATION = 2;
const BARE = "Reflectorless";

// What an application's "Prism" and "Prism height" are, then how he gets to where it measures. One that isn't here leaves him
// his choice.
const [HIS_CHOICE, HIS_ROD, ITS_OWN] = [1, 2, 3];
const [F1, F4, F5] = [["Key", 0], ["Key", 3], ["Key", 4]];
const listed = {
  Feedcast: [HIS_CHOICE, ["Tab", 0]],
  Girderon: [HIS_CHOICE, F1, ["Item", 2], F1, F5, ["Toggle", "#2"], F1],
  StakeTrial: [HIS_CHOICE, ["Item", 2]],
  Tessellon: [HIS_CHOICE],
  Ductwork: [HIS_ROD, F1, F1],
  RoadTrial: [HIS_ROD, ["Item", 1], F1],
  Tallybook: [HIS_ROD, F1, F1],
  Athletics: [ITS_OWN, ["Item", 6], F1, ["Item", 1], F1],
  Farwatch: [ITS_OWN, F1, F1, F1],
  Heightrun: [ITS_OWN, ["Enter", "#0", "L1"], F1, F1],
  Occlusio: [ITS_OWN, F4, ["Enter", "#6", "1.5"], ["Enter", "#7", "1"], F1, F1],
  Placewise: [ITS_OWN, ["Enter", "#0", "ST7"], F1, F1],
  Plumbright: [ITS_OWN, F1, ["Tab", 2]],
  Quarrant: [ITS_OWN, F1, F4],
};
const applications = Object.fromEntries(findApplications().map((name) => [name, listed[name] ?? [HIS_CHOICE]]));

/** What the surveyor has in mind. Without a prism the rod waits; a height typed for that counts until the next prism. */
class Choice {
  rod = { prism: "Round prism", height: "0.000" };
  bare = null; // its height

  open(owner) {
    this.before = this.bare;
    if (owner === HIS_ROD) this.bare = null;
  }
  choose(owner, label, value) {
    if (owner === ITS_OWN) return;
    if (label === "Prism height") {
      if (this.bare === null) this.rod.height = value;
      else this.bare = value;
    } else if (value === BARE) {
      this.bare ??= "0.000";
    } else {
      this.bare = null;
      this.rod.prism = value;
    }
  }
  close(owner) {
    if (owner === HIS_ROD) this.bare ??= this.before;
  }
}

const values = { "Prism": [BARE, "Round prism", "360° prism"], "Prism height": ["0.100", "1.300", "1.500", "2.000"] };
const find = (screen, label) => screen.ctrls.find((ctrl) => ctrl.visible && ctrl.label === label);

/** Another prism or prism height, mostly, where there is one to be chosen. */
function getChoice(screen, pick) {
  const label = pick(Object.keys(values));
  const line = find(screen, label);
  if (screen.message || line?.state !== 3 || pick([true, false, false])) return null;
  const value = pick(values[label]);
  return { label, value, call: [label === "Prism" ? "Choose" : "Enter", line.place, value] };
}

/** All else that can be done there. */
function getCalls(screen, pick) {
  const places = Object.keys(values).map((label) => find(screen, label)?.place);
  const pages = screen.message ? [] : (screen.tabs ?? []).map((tab, index) => ["Tab", index]);
  return [...getOffered(screen, pick).filter(([, place]) => !places.includes(place)), ...pages];
}

/** Measured again and again: each stays where it is, whatever prism is held there, how high. Points in between count on. */
const marks = [10, 20, 30].map((number) => ({ id: `W${number}`, east: 1000 + number, north: 1020, height: 100 + number / 100 }));
const canMeasure = (screen) => !screen.message && screen.keys[0]?.label === "Measure" && find(screen, "Point id")?.state === 3 &&
  find(screen, "Prism height")?.state === 3;

async function measure(surveyor, screen, { id, east, north, height }) {
  const prism = height + Number(find(screen, "Prism height").text);
  await surveyor.program.actOnSite(["SetUpStation", "S1"], ["PlacePrism", id, east, north, prism], ["AimAt", id]);
  await surveyor.act(["Enter", find(screen, "Point id").place, id]);
  await surveyor.act(F1);
  for (let more; (more = await surveyor.getScreen()).message || /^(Item|Weld|Code)$/.test(more.title);) {
    await surveyor.act(["Key", Math.max(0, more.message?.keys.findIndex((key) => /^(Yes|OK)$/.test(key?.label)) ?? 0)]);
  }
  // What wasn't stored must not be stored later, when the prism is held higher.
  const line = find(await surveyor.getScreen(), "Point id");
  if (line?.text === id) await surveyor.act(["Enter", line.place, "X1"]);
}

/** As "Points" has them. */
async function readMarks(surveyor) {
  await surveyor.leave();
  await surveyor.open("Points");
  const screen = await (await fetch(surveyor.program.url + "/screen?first=0&rows=500")).json();
  return screen.ctrls[0].rows.map(({ cells }) => cells).filter(([id]) => marks.some((mark) => mark.id === id));
}

async function losePower(surveyor) {
  await surveyor.getScreen(); // by then it is kept what he chose
  await surveyor.program.restart("SIGKILL");
  await surveyor.setUp();
  await surveyor.leave();
}

const leaving = {
  "leaves": (surveyor) => surveyor.leave(),
  "loses power": losePower,
  async "loses power while he leaves"(surveyor, pick) {
    await surveyor.getScreen();
    surveyor.leave().catch(() => {}); // nobody answers any more
    await new Promise((resolve) => setTimeout(resolve, pick([0, 5, 10, 20, 40, 80])));
    await surveyor.program.restart("SIGKILL");
    await surveyor.setUp();
    await surveyor.leave();
  },
  async "leaves with the cable out"(surveyor) {
    await surveyor.program.actOnSite(["Connect", TOTAL_STATION, false]);
    await surveyor.leave();
  },
};

async function readPrism(surveyor) {
  await surveyor.open("Feedcast");
  const { tabs } = await surveyor.getScreen();
  await surveyor.act(["Tab", tabs.findIndex(({ title }) => title === "Measure")]);
  const getLines = async () => {
    const screen = await surveyor.getScreen();
    return [find(screen, "Prism").text, find(screen, "Prism height").text];
  };
  const found = await getLines();
  await surveyor.act(["Choose", find(await surveyor.getScreen(), "Prism").place, "Scan target"]);
  return [...found, (await getLines())[1]];
}

for (let seed = firstSeed; seed < firstSeed + walks; ++seed) {
  test(`From one application to the next prism, height and points stay, seed ${seed}`, async (context) => {
    const surveyor = new Surveyor(0);
    await surveyor.start();
    context.after(() => surveyor.program.stop());
    await surveyor.leave();
    const { choose, pick } = makeRandom(seed);
    const choice = new Choice;
    const done = [];
    for (let visit = 0; visit < VISITS; ++visit) {
      const application = pick(Object.keys(applications));
      const [owner, ...way] = applications[application];
      const isOff = choose(4) === 0;
      done.push(application + (isOff ? ", with the instrument off" : ""));
      await surveyor.program.actOnSite(["Connect", TOTAL_STATION, !isOff]);
      choice.open(owner);
      await surveyor.choose(application);
      for (let step = 0; step < way.length + STEPS; ++step) {
        if (step === way.length + 1) await surveyor.program.actOnSite(["Connect", TOTAL_STATION, true]);
        const screen = await surveyor.getScreen();
        if (isHome(screen)) break;
        if (canMeasure(screen) && step >= way.length && choose(3) === 0) {
          const mark = pick(marks);
          done.push(`  ${screen.title}: measures ${mark.id}`);
          await measure(surveyor, screen, mark);
          continue;
        }
        const known = screen.message ? null : way[step];
        const { label, value, call } = known ? { call: known } : getChoice(screen, pick) ?? { call: pick(getCalls(screen, pick)) };
        const refused = await surveyor.act(call);
        done.push(`  ${screen.title}: ${JSON.stringify(call)} ${refused}`);
        if (label && !refused) choice.choose(owner, label, value);
      }
      const end = pick(Object.keys(leaving));
      done.push(`  ${end}`);
      await leaving[end](surveyor, pick);
      await surveyor.program.actOnSite(["Connect", TOTAL_STATION, true]);
      choice.close(owner);
    }
    const { rod, bare } = choice;
    const expected = [bare === null ? rod.prism : BARE, bare ?? rod.height, rod.height];
    const told = `SEED=${seed}\n${done.join("\n")}`;
    assert.deepEqual(await readPrism(surveyor), expected, told);
    for (const [id, , ...place] of await readMarks(surveyor)) {
      const { east, north, height } = marks.find((mark) => mark.id === id);
      const toCentimetres = (value) => Number(value).toFixed(2);
      assert.deepEqual(place.map(toCentimetres), [east, north, height].map(toCentimetres), `${id} ${told}`);
    }
  });
}

/** What he does, by the names on the screen: a key, an entry or a choice, or a line with what he puts there. */
async function go(surveyor, ...steps) {
  for (const step of steps) {
    const [label, value] = [step].flat();
    const call = await waitFor(label, async () => {
      const { message, keys, items, ctrls } = await surveyor.getScreen();
      const line = ctrls.find((ctrl) => ctrl.visible && ctrl.label?.trim() === label);
      if (value !== undefined) return line && [line.class.startsWith("ComboBox") ? "Choose" : "Enter", line.place, value];
      const entry = items?.find(({ title }) => title === label);
      const key = (message ?? { keys }).keys.findIndex((each) => each?.enabled && each.label === label);
      return entry ? ["Item", entry.id] : key >= 0 ? ["Key", key] : line && ["Toggle", line.place];
    });
    assert.equal(await surveyor.act(call), "", label);
  }
}

/** "Yes", or "OK". */
async function answer(surveyor) {
  for (let message; message = (await surveyor.getScreen()).message;) {
    await surveyor.act(["Key", message.keys.findIndex((key) => key?.enabled)]);
  }
}

const MARK = "N7";
const setUpPrism = ({ program }, [east, north, height]) =>
  program.actOnSite(["PlacePrism", "Rod", east, north, height], ["AimAt", "Rod"]);

async function measureMark(surveyor, application, [east, north, height], rod) {
  await surveyor.open(application);
  if (application === "Tallybook") await go(surveyor, "Continue", "Continue");
  else await surveyor.act(["Tab", 0]);
  await setUpPrism(surveyor, [east, north, height + rod]);
  await go(surveyor, ["Point id", MARK], ["Prism height", String(rod)], "Measure");
  await answer(surveyor);
  if (application === "Tallybook") await go(surveyor, ["Code", "LAMP"], "Store");
  await answer(surveyor);
}

async function typeMark(surveyor, [east, north, height]) {
  await surveyor.open("Points");
  await go(surveyor, "New", ["Point id", MARK], ["Easting", String(east)], ["Northing", String(north)], ["Height", String(height)], "Store");
  await answer(surveyor);
}

/** How far beside the mark each application has it, and the place in a file. */
async function findMark(surveyor, [east, north, height]) {
  const readArrows = (name) => waitFor(name, async () => {
    const found = (await surveyor.getScreen()).ctrls.map(({ properties }) => properties).find((each) => each?.[name]);
    return found && !found[name].startsWith("9999") && found;
  });
  await surveyor.open("StakeTrial");
  await go(surveyor, "Jobs", ["Control job", "Sample"], "Continue", "With the total station", ["Prism height", "1.3"], ["Point", MARK]);
  await setUpPrism(surveyor, [east, north, height + 1.3]);
  await go(surveyor, "Guide");
  const { distanceStr } = await readArrows("distanceStr");
  await surveyor.leave();

  await surveyor.open("Plumbright");
  await go(surveyor, "a point of the measurement job", ["Point", MARK], "Continue");
  await setUpPrism(surveyor, [east, north, height + 10]);
  await go(surveyor, "Distance");
  const { offsetXStr, offsetYStr, offsetZStr } = await readArrows("offsetXStr");
  await surveyor.leave();

  await surveyor.open("Tallybook");
  await go(surveyor, "Continue", "Look at the items", "Continue", "Export", ["Format", "Text (CSV), east first"], "Export");
  await answer(surveyor);
  await surveyor.leave();
  const { url } = surveyor.program;
  const [newest] = await (await fetch(url + "/files")).json();
  const file = await (await fetch(new URL(newest.url ?? newest, url))).text();
  return [distanceStr, offsetXStr, offsetYStr, offsetZStr, file.split("\n").find((line) => line.startsWith(MARK)).split(",").slice(1, 4).join()];
}

test("A mark has one place, whoever measures it", async (context) => {
  const surveyor = new Surveyor(0);
  await surveyor.start();
  context.after(() => surveyor.program.stop());
  await surveyor.leave();
  const steps = [
    // What he does, where the rod stands and how high its prism, where the mark is from then on.
    [measureMark, "Tallybook", [1010, 1012, 100.5], 1.5, "leaves", [1010, 1012, 100.5]],
    [measureMark, "Feedcast", [1010.02, 1012, 100.5], 0.1, "leaves with the cable out", [1010.01, 1012, 100.5]],
    [typeMark, [1010.03, 1012, 100.52], "loses power", [1010.03, 1012, 100.52]],
    [measureMark, "Tallybook", [1010, 1012, 100.5], 2, "loses power", [1010.03, 1012, 100.52]],
  ];
  for (const [step, ...rest] of steps) {
    const [end, place] = rest.splice(-2);
    await step(surveyor, ...rest);
    await leaving[end](surveyor);
    await surveyor.program.actOnSite(["Connect", TOTAL_STATION, true]);
    const there = place.map((value) => value.toFixed(3)).join();
    assert.deepEqual(await findMark(surveyor, place), ["0.000 m", "0.000 m", "0.000 m", "10.000 m", there], `${step.name} ${rest}`);
  }
});
