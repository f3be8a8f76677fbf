/** What is found out about something stays true of it, as it is never written over. */
export function foundOnce<Thing extends object, Found extends object | boolean>(
  find: (thing: Thing) => Found,
): (thing: Thing) => Found {
  const known = new WeakMap<Thing, Found>()
  return (thing) => {
    const found = known.get(thing) ?? find(thing)
    known.set(thing, found)
    return found
  }
}

/** The same of several things together, which is kept by the first of them. */
export function foundOnceOfAll<Thing extends object, Found>(
  find: (things: Thing[]) => Found,
): (things: Thing[]) => Found {
  const known = new WeakMap<Thing, { things: Thing[]; found: Found }>()
  return (things) => {
    const [first] = things
    const latest = first && known.get(first)
    const isKnown =
      latest?.things.length === things.length &&
      things.every((each, at) => each === latest.things[at])
    const found = isKnown ? latest.found : find(things)
    if (first) known.set(first, { things, found })
    return found
  }
}

/** Nobody's conversation has more messages that matter. */
const MOST_KEPT = 500

/** A conversation is gone through again with every message: the same words are read only once. */
export function readOnce<Value>(read: (text: string) => Value): (text: string) => Value {
  const kept = new Map<string, Value>()
  return (text) => {
    const value = kept.get(text) ?? read(text)
    kept.delete(text)
    kept.set(text, value)
    if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!)
    return value
  }
}
