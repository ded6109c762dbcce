// The plumb line seen from above, north up: rings around the reference point, the prism as a dot.

const SIZE = 200;
const NO_OFFSET = 999999;
const SVG = "http://www.w3.org/2000/svg";

function make(name, attributes, text) {
  const made = document.createElementNS(SVG, name);
  for (const [key, value] of Object.entries(attributes)) made.setAttribute(key, value);
  if (text !== undefined) made.textContent = text;
  return made;
}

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
  const svg = make("svg", { viewBox: `${-SIZE / 2} ${-SIZE / 2} ${SIZE} ${SIZE + 34}`, width: "100%", "font-size": 9, "text-anchor": "middle" });
  for (const part of [1, 0.75, 0.5, 0.25]) {
    svg.append(make("circle", { r: outer * part, fill: part === 1 ? "#fff" : "none", stroke: "#9aa5b1", "stroke-width": 0.6 }));
  }
  if (safeZone > 0) svg.append(make("circle", { r: safeZone * toPixels, fill: "#2e7d3233", stroke: "#2e7d32", "stroke-width": 1.2 }));
  svg.append(make("path", { d: `M${-outer} 0H${outer}M0 ${-outer}V${outer}`, stroke: "#9aa5b1", "stroke-width": 0.6 }));
  svg.append(make("text", { y: -outer - 3 }, "N"));
  if (hasResult) {
    const isOut = safeZone > 0 && distance >= safeZone;
    const colour = isOut ? "#c62828" : "#1565c0";
    const x = offsetX * toPixels;
    const y = -offsetY * toPixels;
    svg.append(make("path", { d: `M0 0L${x} ${y}`, stroke: colour, "stroke-width": 1 }));
    svg.append(make("circle", { cx: x, cy: y, r: 4.5, fill: colour }));
    const sides = `${offsetX < 0 ? "W" : "E"} ${properties.offsetXStr}   ${offsetY < 0 ? "S" : "N"} ${properties.offsetYStr}`;
    svg.append(make("text", { y: SIZE / 2 + 8, "font-size": 13, "font-weight": "bold", fill: colour }, sides));
    svg.append(make("text", { y: SIZE / 2 + 24 }, `Outer ring ${properties.scaleStr}   ${offsetZ(properties)}`));
  }
  element.replaceChildren(svg);
}

function offsetZ(properties) {
  return properties.offsetZ < NO_OFFSET ? `Height ${properties.offsetZ < 0 ? "-" : "+"}${properties.offsetZStr}` : "";
}
