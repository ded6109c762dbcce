// The plumb line seen from above, north up: rings around the reference point, the prism as a dot.
import { svgElement } from "/element.js";

const SIZE = 200;
const NO_OFFSET = 999999;
const INK = "#000";
const SIGNAL = "#f2b705"; // out of tolerance

/** Smallest of 1, 2 and 5 mm, cm ... that the prism and the safe zone fit into. */
function chooseRadius(distance) {
  for (let decade = 0.001; ; decade *= 10) {
    for (const step of [1, 2, 5]) {
      if (distance <= step * decade) return step * decade;
    }
  }
}

export function draw(element, properties, set) {
  const { offsetX, offsetY, safeZone } = properties;
  const hasResult = offsetX < NO_OFFSET;
  const distance = hasResult ? Math.hypot(offsetX, offsetY) : 0;
  const radius = chooseRadius(Math.max(distance, safeZone));
  if (properties.radioRoundWr !== radius) set("radioRoundWr", radius);

  const outer = SIZE * 0.44;
  const toPixels = outer / radius;
  const svg = svgElement("svg", { viewBox: `${-SIZE / 2} ${-SIZE / 2} ${SIZE} ${SIZE + 34}`, width: "100%", "font-size": 9, "text-anchor": "middle", fill: INK });
  const line = { fill: "none", stroke: INK, "stroke-width": 0.7 };
  for (const part of [1, 0.75, 0.5, 0.25]) svg.append(svgElement("circle", { ...line, r: outer * part }));
  svg.append(svgElement("path", { ...line, d: `M${-outer} 0H${outer}M0 ${-outer}V${outer}` }));
  if (safeZone > 0) svg.append(svgElement("circle", { ...line, r: safeZone * toPixels, "stroke-width": 2, "stroke-dasharray": "5 3" }));
  svg.append(svgElement("text", { y: -outer - 3 }, "N"));
  if (hasResult) {
    const isOut = safeZone > 0 && distance >= safeZone;
    const x = offsetX * toPixels;
    const y = -offsetY * toPixels;
    svg.append(svgElement("path", { ...line, d: `M0 0L${x} ${y}`, "stroke-width": 1.5 }));
    svg.append(svgElement("circle", { cx: x, cy: y, r: isOut ? 8 : 5, fill: isOut ? SIGNAL : INK, stroke: INK, "stroke-width": 2 }));
    const sides = `${offsetX < 0 ? "W" : "E"} ${properties.offsetXStr}   ${offsetY < 0 ? "S" : "N"} ${properties.offsetYStr}`;
    const y1 = SIZE / 2 + 8;
    if (isOut) svg.append(svgElement("rect", { x: -SIZE / 2, y: y1 - 13, width: SIZE, height: 18, fill: SIGNAL }));
    svg.append(svgElement("text", { y: y1, "font-size": 13, "font-weight": "bold" }, sides));
    svg.append(svgElement("text", { y: y1 + 16 }, `Outer ring ${properties.scaleStr}   ${offsetZ(properties)}`));
  }
  element.replaceChildren(svg);
}

/** Empty without a result, and when the reference point has no height. */
function offsetZ(properties) {
  return properties.offsetZ !== null && properties.offsetZ < NO_OFFSET ? `Height ${properties.offsetZ < 0 ? "-" : "+"}${properties.offsetZStr}` : "";
}
