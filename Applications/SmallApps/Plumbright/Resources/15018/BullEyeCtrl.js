// The plumb line seen from above, north up: rings around the reference point, the prism as a dot.
import { svgElement } from "/element.js";

const WIDTH = 200;
const HEIGHT = 270;
const OUTER = 80;
const NO_OFFSET = 999999;
const INK = "#000";
const PAPER = "#fff";
const BAD = "#b3261e"; // out of tolerance

/** Smallest of 1, 2 and 5 mm, cm ... that the prism and the safe zone fit into. */
function chooseRadius(distance) {
  for (let decade = 0.001; ; decade *= 10) {
    for (const step of [1, 2, 5]) {
      if (distance <= step * decade) return step * decade;
    }
  }
}

/** The program makes a text of it. While a question is open it takes nothing. */
function tellRadius(element, set, radius) {
  element.radius = radius;
  set("radioRoundWr", radius).then((refusal) => {
    if (refusal && element.isConnected && element.radius === radius) setTimeout(tellRadius, 500, element, set, radius);
  });
}

/** As large as there is room for: it is read from the foot of the tower. */
function drawOffset(svg, y, text, isOut) {
  if (isOut) svg.append(svgElement("rect", { x: -WIDTH / 2, y: y - 24, width: WIDTH, height: 30, fill: BAD }));
  svg.append(svgElement("text", { y, "font-size": Math.min(27, 288 / text.length), "font-weight": "bold", fill: isOut ? PAPER : INK }, text));
}

export function draw(element, properties, set) {
  const { offsetX, offsetY, safeZone } = properties;
  const hasResult = offsetX < NO_OFFSET;
  const distance = hasResult ? Math.hypot(offsetX, offsetY) : 0;
  const radius = chooseRadius(Math.max(distance, safeZone));
  if (properties.radioRoundWr !== radius) tellRadius(element, set, radius);

  const toPixels = OUTER / radius;
  const top = OUTER + 18 - HEIGHT; // the numbers stand above the rings, where no notice covers them
  const svg = svgElement("svg", { viewBox: `${-WIDTH / 2} ${top} ${WIDTH} ${HEIGHT}`, width: "100%", "font-size": 9, "text-anchor": "middle", fill: INK });
  const line = { fill: "none", stroke: INK, "stroke-width": 0.7 };
  for (const part of [1, 0.75, 0.5, 0.25]) svg.append(svgElement("circle", { ...line, r: OUTER * part }));
  svg.append(svgElement("path", { ...line, d: `M${-OUTER} 0H${OUTER}M0 ${-OUTER}V${OUTER}` }));
  if (safeZone > 0) svg.append(svgElement("circle", { ...line, r: safeZone * toPixels, "stroke-width": 2, "stroke-dasharray": "5 3" }));
  svg.append(svgElement("text", { y: -OUTER - 3 }, "N"));
  if (hasResult) {
    const isOut = safeZone > 0 && distance >= safeZone;
    const x = offsetX * toPixels;
    const y = -offsetY * toPixels;
    svg.append(svgElement("path", { ...line, d: `M0 0L${x} ${y}`, "stroke-width": 1.5 }));
    svg.append(svgElement("circle", { cx: x, cy: y, r: isOut ? 8 : 5, fill: isOut ? BAD : INK, stroke: INK, "stroke-width": 2 }));
    drawOffset(svg, top + 26, `${offsetX < 0 ? "W" : "E"} ${properties.offsetXStr}`, isOut);
    drawOffset(svg, top + 57, `${offsetY < 0 ? "S" : "N"} ${properties.offsetYStr}`, isOut);
    const ring = properties.radioRoundWr === radius ? `Outer ring ${properties.scaleStr}   ` : ""; // or it is that of another one
    svg.append(svgElement("text", { y: top + 75 }, ring + offsetZ(properties)));
  }
  element.replaceChildren(svg);
}

/** Empty without a result, and when the reference point has no height. */
function offsetZ(properties) {
  return properties.offsetZ !== null && properties.offsetZ < NO_OFFSET ? `Height ${properties.offsetZ < 0 ? "-" : "+"}${properties.offsetZStr}` : "";
}
