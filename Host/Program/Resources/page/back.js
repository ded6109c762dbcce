// The browser's own "Back", on a phone a swipe from the edge, does what Escape does: it would leave the program.
const STEPS = 10; // of "Back" without a press in between: browsers pass over what a page adds by itself
let place = history.state ?? 0;

const makeSteps = () => {
  for (let i = (history.state ?? 0) + 1; i <= STEPS; ++i) history.pushState(i, "");
  place = STEPS;
};

export function watchBack(escape) {
  for (const name of ["pointerup", "keydown"]) addEventListener(name, makeSteps, true);
  addEventListener("popstate", ({ state }) => {
    const isBack = (state ?? 0) < place;
    place = state ?? 0;
    if (isBack) escape(document.body); // not in a field, where it would first take back what is typed
  });
}
