// What stands on the site and what each thing can do. Every action is a list of calls that a script can send as well.
const DAY = 86400;
const YEAR = 365 * DAY;
const POLE_REACH = 0.1;
const SPOT = 1; // only reflectorless distances hit it
const SCANNER = 0x1000000;
const WIDE_SEARCH = 0x800;
const SCANNING_FEATURE = 16;
const FIXED = 11;
const GON = Math.PI / 200;

export const METRES = [10, 1, 0.1, 0.01, 0.001];
export const GONS = [10, 1, 0.1];

const format = (value, digits = 3) => value?.toFixed(digits) ?? "–";
const formatPlace = ({ e, n, h }) => `E ${format(e)}  N ${format(n)}  H ${format(h)}`;

/** The prisms of a frame are called "frame/prism" and stay together. */
const getFrame = (name) => name.split("/")[0];

/** Station, rover and prisms; a frame is one thing, and its first prism tells where it is. */
export function getThings({ station, rover, prisms }) {
  const things = [
    { ...station, name: "station", title: "Total station", kind: "station" },
    { ...rover, name: "rover", title: "GNSS rover", kind: "rover" },
  ];
  for (const prism of prisms) {
    const name = getFrame(prism.name);
    const frame = things.find((thing) => thing.name === name);
    if (frame) frame.parts.push(prism);
    else things.push({ ...prism, name, title: name, parts: [prism] });
  }
  for (const thing of things) thing.kind ??= thing.parts.every(({ type }) => type === SPOT) ? "spot" : "prism";
  return things;
}

const does = (text, ...calls) => ({ text, calls });
/** Stays pressed while it holds, and is taken back by the next press. */
const holds = (text, isOn, begin, end) => ({ text, isOn, calls: isOn ? end : begin });

/** The same direction seen in face I or II. */
const aim = (bearing, v, face) => (face === 2 ? ["Aim", bearing + Math.PI, 2 * Math.PI - v] : ["Aim", bearing, v]);

function describeStation(site, { restart }) {
  const { station } = site;
  const [, indexError] = station.axisErrors;
  const isTilted = station.tilt.some((tilt) => tilt !== 0);
  const has = (bit) => (station.capabilities & bit) !== 0;
  const switchBit = (bit) => ["SetCapabilities", (station.capabilities ^ bit) >>> 0];
  return {
    notes: [
      `${formatPlace(station)}, its axis ${format(station.instrumentHeight)} above`,
      station.id ? `Set up as ${station.id}` : "Not set up",
    ],
    actions: [
      does("Set up the station", ["SetUpStation", station.id || "S1"]),
      does("Take the setup away", ["SetUpStation", ""]),
      does("Settles 5 mm", ["Carry", "station", 0, 0, -0.005]),
      holds("Is tilted", isTilted, [["SetTilt", 0.003, 0]], [["SetTilt", 0, 0]]),
      holds("Index error", indexError !== 0, [["SetAxisErrors", 0, 0.0001, 0]], [["SetAxisErrors", 0, 0, 0]]),
      holds("Battery low", station.battery < 10, [["SetBattery", 5]], [["SetBattery", 100]]),
      { text: "Starts again", run: restart },
      does("Loses its clock", ["SetInstrumentClock", 0]),
      holds("Its clock drifts", station.hasClockDrift,
        [["SetClockDrift", true], ["SetInstrumentClock", station.clock, 50]],
        [["SetClockDrift", false], ["SetInstrumentClock", station.clock, 0]]),
      holds("Scanner", has(SCANNER), [switchBit(SCANNER), ["SetFeature", SCANNING_FEATURE, true]],
        [switchBit(SCANNER), ["SetFeature", SCANNING_FEATURE, false]]),
      holds("Wide-angle search", has(WIDE_SEARCH), [switchBit(WIDE_SEARCH)], [switchBit(WIDE_SEARCH)]),
      holds("Search looks back 10 gon", station.spinUp > 0, [["SetSpinUp", 10 * GON]], [["SetSpinUp", 0]]),
    ],
    inputs: [{ text: "Distance meter reads", unit: "m", value: station.meter, call: (metres) => ["SetMeter", metres] }],
  };
}

function describeTelescope({ telescope, prisms }) {
  const { bearing, v, face } = telescope;
  return {
    notes: [`Hz ${format(bearing / GON, 4)}  V ${format(v / GON, 4)} gon, face ${face}`],
    actions: [
      does("Change face", aim(bearing, v, 3 - face)),
      does("Next distance fails", ["Fail", 3]),
      does("Stop at the instrument", ["Interrupt"]),
    ],
    aims: prisms.map(({ name }) => does(name, ["AimAt", name, face])),
  };
}

function describeRover({ rover, prisms }, { raiseEvent }) {
  const solution = (text, kind, plan, height) => holds(text, rover.solution === kind, [["SetSolution", kind, plan, height]], []);
  const isNear = (prism) => Math.hypot(prism.e - rover.e, prism.n - rover.n) < POLE_REACH;
  const carried = prisms.filter(isNear);
  const isLeaning = carried.some((prism) => Math.hypot(prism.e - rover.e, prism.n - rover.n) > 0.001);
  const lean = (by) => carried.map(({ name, h }) => ["MovePrism", name, rover.e + by, rover.n, h, 0]);
  return {
    notes: [formatPlace(rover), carried.length > 0 ? `Its pole carries ${carried.map(({ name }) => name).join(", ")}` : ""],
    actions: [
      solution("Fixed", FIXED, 0.01, 0.02), solution("Code only", 2, 1, 2), solution("No position", 0, 0, 0),
      ...(carried.length > 0 ? [holds("Pole leans 5 cm", isLeaning, lean(0.05), lean(0))] : []),
      { text: "Event input", run: raiseEvent },
    ],
  };
}

function describePrism(thing) {
  const { parts, kind } = thing;
  const isHidden = parts.every((part) => part.hidden);
  const isDrifting = parts.some((part) => part.moving);
  const drift = 0.005 / DAY;
  const forAll = (call) => parts.map(call);
  const aims = parts.length > 1
    ? parts.map(({ name }) => does(`Aim at ${name.slice(thing.name.length + 1)}`, ["AimAt", name]))
    : [does("Aim at it", ["AimAt", thing.name]), does("Aim in face II", ["AimAt", thing.name, 2])];
  return {
    notes: [formatPlace(thing), kind === "spot" ? "Without a prism: reflectorless distances hit it" : ""],
    actions: [
      ...aims,
      holds("Something in the way", isHidden, forAll(({ name }) => ["HidePrism", name, true]),
        forAll(({ name }) => ["HidePrism", name, false])),
      holds("Drifts 5 mm a day", isDrifting,
        forAll(({ name, e, n, h }) => ["MovePrism", name, e + drift * YEAR, n, h, YEAR]),
        forAll(({ name, e, n, h }) => ["MovePrism", name, e, n, h, 0])),
      does("Next distance to it fails", ...forAll(({ name }) => ["Fail", 3, 1, name])),
    ],
  };
}

/** Where it is and what it can do.
    @param deeds what is more than calls of the site */
export function describe(site, thing, deeds) {
  const kinds = {
    station: () => describeStation(site, deeds), telescope: () => describeTelescope(site), rover: () => describeRover(site, deeds),
  };
  return (kinds[thing.kind] ?? (() => describePrism(thing)))();
}

/** Moves the thing by this much: east, north and up in metres, the telescope to the right and up in gon. */
export const getMove = ({ name }, right, ahead, up = 0) =>
  (name === "telescope" ? ["TurnBy", right * GON, -ahead * GON] : ["Carry", name, right, ahead, up]);
