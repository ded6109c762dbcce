// Draws anew what has changed and leaves alone what has not: who types or presses there notices nothing.
const HANDLERS = ["onclick", "ondblclick", "onpointerdown", "onpointerup", "onkeydown", "oninput", "onchange", "onfocus", "onerror"];

const isAllSelected = (field) => field.selectionStart === 0 && field.selectionEnd === field.value.length;

function morphField(old, made) {
  if (old.type === "checkbox" || old.type === "radio") old.checked = made.checked;
  if ("own" in old.dataset || old.value === made.value) return;
  const isActive = document.activeElement === old;
  old.latest = made.value;
  if (isActive && old.type !== "range" && !isAllSelected(old)) return; // somebody has put the cursor into the text
  old.value = made.value;
  if (isActive && old.type !== "range") old.select();
}

/** Makes the element look and work like the new one. Returns the one that is on the page afterwards. */
export function morph(old, made) {
  if (old.nodeName !== made.nodeName || old.view || made.view || old.type !== made.type) {
    old.replaceWith(made);
    return made;
  }
  if (old.nodeType === Node.TEXT_NODE) {
    if (old.data !== made.data) old.data = made.data;
    return old;
  }
  for (const { name } of [...old.attributes]) if (!made.hasAttribute(name)) old.removeAttribute(name);
  for (const { name, value } of made.attributes) if (old.getAttribute(name) !== value) old.setAttribute(name, value);
  for (const name of HANDLERS) if (old[name] !== made[name]) old[name] = made[name];
  if (old.nodeName === "INPUT") morphField(old, made);
  morphChildren(old, [...made.childNodes]);
  return old;
}

export function morphChildren(parent, made) {
  made.forEach((child, index) => {
    const old = parent.childNodes[index];
    if (old) morph(old, child);
    else parent.append(child);
  });
  while (parent.childNodes.length > made.length) parent.lastChild.remove();
}

const drawn = new WeakMap();
/** False when the parent shows this already: most of a screen stays as it is while values change. */
export function isNew(parent, state) {
  const text = JSON.stringify(state);
  const before = drawn.get(parent);
  drawn.set(parent, text);
  return text !== before;
}

/** These elements in this order; those that stay are not taken out, or they would lose the focus. */
export function arrange(parent, elements) {
  const staying = new Set(elements);
  for (const child of [...parent.children]) if (!staying.has(child)) child.remove();
  elements.forEach((child, index) => {
    if (parent.children[index] !== child) parent.insertBefore(child, parent.children[index] ?? null);
  });
}
