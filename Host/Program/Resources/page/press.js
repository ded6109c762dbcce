// A press counts once, where it began: however long a finger in a glove rests there, and whatever is drawn anew meanwhile.
// Browsers make no click of a long touch, and may give it to what has come under the finger since.
let held = null;
let spent = null; // what a finger has just pressed

const getMeaning = (element) => element.dataset.means;

const TAIL = 400; // milliseconds
let last = {};

/**
 * True for a press that follows another one on the same key this soon and finds another label there. It belongs to the
 * first: fingers in gloves bounce, and a slow screen is pressed twice.
 */
export function isTail(key, means) {
  const time = performance.now();
  const isLate = key === last.key && time - last.time < TAIL && means !== last.means;
  last = { key, means: isLate ? last.means : means, time };
  return isLate;
}

/** What comes next is meant. */
export const endPress = () => { last = {}; };

let box = null; // of what was pressed last
/** For mouse and finger the key is the place. */
function isTailHere(element, { clientX: x, clientY: y }) {
  if (!(box && x >= box.left && x <= box.right && y >= box.top && y <= box.bottom)) endPress();
  box = element.getBoundingClientRect();
  return isTail("here", getMeaning(element));
}

/** The handlers of whatever can be pressed. What reads otherwise than when the press began (data-means) is not pressed. */
export const pressed = (act) => ({
  onpointerdown: (event) => {
    const element = event.currentTarget;
    // Browsers tell of pointers on disabled keys, too.
    if (event.isPrimary && event.button === 0 && !element.disabled) held = { element, means: getMeaning(element) };
  },
  onpointerup: (event) => {
    const element = event.currentTarget;
    const isMeant = held?.element === element && held.means === getMeaning(element);
    held = null;
    if (!isMeant || !element.contains(document.elementFromPoint(event.clientX, event.clientY))) return;
    if (event.pointerType === "touch") spent = element;
    if (!isTailHere(element, event)) act(event);
  },
  onclick: (event) => {
    event.preventDefault();
    if (event.detail === 0) act(event); // from the keyboard
  },
});

// The mouse events that browsers send after a touch belong to what was touched.
function stopStray(event) {
  if (spent === null || spent.contains(event.target)) return;
  event.preventDefault();
  event.stopPropagation();
}
addEventListener("mousedown", stopStray, true);
addEventListener("click", (event) => { stopStray(event); spent = null; }, true);
addEventListener("pointerdown", () => { spent = null; }, true);
addEventListener("pointercancel", () => { held = null; }, true);
