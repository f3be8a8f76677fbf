/**
 * Describes how one JSON value becomes another, as steps with slash-separated paths to be applied
 * in the order given. `changeListOf` compares two values and hands pairs of arrays or objects to
 * `arrayChanges` and `objectChanges`, which call it again for what both sides hold. Equal values
 * give an empty list.
 */
export type JsonChange =
  | { op: 'replace' | 'add'; path: string; value: unknown }
  | { op: 'remove'; path: string }

type JsonObject = Record<string, unknown>

const isStructure = (value: unknown): value is JsonObject =>
  typeof value === 'object' && value !== null

/**
 * `~` has to be escaped first, or the `~` of a fresh `~1` would be escaped again. The key `a/b~c`
 * becomes `a~1b~0c`.
 */
const pathTo = (path: string, key: string | number): string =>
  `${path}/${String(key).replaceAll('~', '~0').replaceAll('/', '~1')}`

/** Keys in the order in which an object holds them that got them one after the other. */
const heldOrderOf = (keys: readonly string[]): string[] =>
  Object.keys(Object.fromEntries(keys.map((key) => [key, 0])))

/**
 * Compares by index. From `[1, 2, 3, 4]` to `[1, 5]` it replaces `/1`, then removes `/3` and `/2`;
 * going from the end keeps the remaining indexes valid.
 */
const arrayChanges = (from: unknown[], to: unknown[], path: string): JsonChange[] => {
  const common = Math.min(from.length, to.length)
  return [
    ...to.slice(0, common).flatMap((value, index) => {
      return changeListOf(from[index], value, pathTo(path, index))
    }),
    ...to.slice(common).map((value, index): JsonChange => {
      return { op: 'add', path: pathTo(path, common + index), value }
    }),
    ...from
      .slice(common)
      .map((_, index): JsonChange => ({ op: 'remove', path: pathTo(path, common + index) }))
      .toReversed(),
  ]
}

const objectChanges = (from: JsonObject, to: JsonObject, path: string): JsonChange[] => {
  const [oldKeys, newKeys] = [Object.keys(from), Object.keys(to)]
  const isKept = (key: string) => Object.hasOwn(to, key)
  const isNew = (key: string) => !Object.hasOwn(from, key)
  // The order the edits would leave: kept keys stay in place and new ones follow, except that
  // objects hold integer-like keys first. From `{a, c}` to `{a, b, c}` the edits would give a, c,
  // b, so the whole object is replaced instead.
  const edited = heldOrderOf([...oldKeys.filter(isKept), ...newKeys.filter(isNew)])
  if (edited.some((key, index) => key !== newKeys[index])) {
    return [{ op: 'replace', path, value: to }]
  }
  return [
    ...oldKeys
      .filter((key) => !isKept(key))
      .map((key): JsonChange => ({ op: 'remove', path: pathTo(path, key) })),
    ...newKeys.flatMap((key) =>
      isNew(key)
        ? [{ op: 'add' as const, path: pathTo(path, key), value: to[key] }]
        : changeListOf(from[key], to[key], pathTo(path, key)),
    ),
  ]
}

/** The changes that make one JSON value of another, down to the order of its keys. */
export const changeListOf = (from: unknown, to: unknown, path = ''): JsonChange[] => {
  if (from === to) return []
  if (Array.isArray(from) && Array.isArray(to)) return arrayChanges(from, to, path)
  const areObjects = isStructure(from) && isStructure(to)
  if (!areObjects || Array.isArray(from) || Array.isArray(to)) {
    return [{ op: 'replace', path, value: to }]
  }
  return objectChanges(from, to, path)
}
