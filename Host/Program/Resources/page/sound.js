// The sound that guides to a point: the nearer, the faster. Each name has a pitch of its own.
const LENGTH = 0.07;
let context = null;
let timer = 0;
let playing = "";

const getPitch = (name) => 500 + ([...name].reduce((sum, letter) => sum * 31 + letter.codePointAt(0), 7) % 8) * 120;

function beep(pitch) {
  const tone = new OscillatorNode(context, { frequency: pitch });
  const volume = new GainNode(context, { gain: 0.3 });
  volume.gain.setTargetAtTime(0, context.currentTime + LENGTH / 2, LENGTH / 8); // without a click at its end
  tone.connect(volume).connect(context.destination);
  tone.start();
  tone.stop(context.currentTime + LENGTH);
}

export function playRepeating({ name, interval }) {
  const wanted = interval > 0 ? `${name} ${interval}` : "";
  if (wanted === playing) return;
  playing = wanted;
  clearInterval(timer);
  if (wanted === "") return;
  context ??= new AudioContext();
  timer = setInterval(() => beep(getPitch(name)), interval);
}

let heard = Infinity; // what was played before the page came is over

export function playOnce({ name, number }) {
  if (number > heard) {
    context ??= new AudioContext();
    beep(getPitch(name));
  }
  heard = number;
}

// Browsers are silent until the page has been touched.
for (const name of ["pointerup", "keydown"]) addEventListener(name, () => context?.resume(), true);
