/**
 * A repeatable number in [0, 1). The products are rounded as doubles on purpose: exact 32-bit
 * multiplication would give every stored seed another look.
 */
export function seededNoise(seed: number, index: number): number {
  let hash = (index + 1) * 374761393 + Math.trunc(seed) * 668265263
  hash = (hash ^ (hash >>> 13)) * 1274126177
  return (((hash ^ (hash >>> 16)) >>> 0) % 100000) / 100000
}
