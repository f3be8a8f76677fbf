export type JsonStore<State> = {
  /** The one state of this run, read from disk at the first call. */
  state(): Promise<State>
  /** Ends when everything that has changed until now is on disk. */
  save(): Promise<void>
}

/**
 * A state that is read once and written as a whole. Writes never overlap, and a failed one does
 * not hold up the next.
 */
export const createJsonStore = <State>(
  read: () => Promise<State>,
  write: (state: State) => Promise<void>,
): JsonStore<State> => {
  let loading: Promise<State> | undefined
  let lastWrite: Promise<unknown> = Promise.resolve()

  const state = (): Promise<State> => (loading ??= read())

  const save = (): Promise<void> => {
    const writeNow = async (): Promise<void> => write(await state())
    const writing = lastWrite.then(writeNow, writeNow)
    lastWrite = writing
    return writing
  }

  return { state, save }
}
