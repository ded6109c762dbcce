/** The same choices again for the same seed; mulberry32. */
export function makeRandom(seed) {
  let random = seed;
  /** Below the limit. */
  const choose = (limit) => {
    random = (random + 0x6D2B79F5) | 0;
    let mixed = Math.imul(random ^ (random >>> 15), 1 | random);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) % limit;
  };
  return { choose, pick: (list) => list[choose(list.length)] };
}
