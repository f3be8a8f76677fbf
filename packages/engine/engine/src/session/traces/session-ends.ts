/** Where the pieces of a session end, kept for the worker of a later page. */

const SESSION_ENDS_KEY_PREFIX = 'engine-session-ends:'

/** Answers whether the end was stored; after one failure none is. */
export const createEndsRecorder = (sessionId: string): ((end: number) => boolean) => {
  const ends: number[] = []
  let isStorageWorking = true
  return (end) => {
    ends.push(end)
    try {
      if (isStorageWorking) {
        localStorage.setItem(SESSION_ENDS_KEY_PREFIX + sessionId, JSON.stringify(ends))
      }
    } catch {
      isStorageWorking = false
    }
    return isStorageWorking
  }
}

const endsOf = (text: string | null): number[] => {
  const value: unknown = JSON.parse(text ?? '[]')
  return Array.isArray(value) ? value.filter(Number.isSafeInteger) : []
}

/** Takes them out of the storage. */
export const readSessionEnds = (): Record<string, number[]> => {
  const ends: Record<string, number[]> = {}
  try {
    for (const key of Object.keys(localStorage)) {
      if (!key.startsWith(SESSION_ENDS_KEY_PREFIX)) continue
      const text = localStorage.getItem(key)
      localStorage.removeItem(key)
      ends[key.slice(SESSION_ENDS_KEY_PREFIX.length)] = endsOf(text)
    }
  } catch {
    // Without its ends a session is still resumed, in pieces of the worker's choosing.
  }
  return ends
}
