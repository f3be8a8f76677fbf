/**
 * Adds undo, redo and jumps to any reducer by storing whole states. The past runs from oldest to
 * newest and the future is reversed; joined around the present they form one timeline, and each
 * move picks an entry and splits the timeline there. A recorded change pushes the present to the
 * past and empties the future, while an unnamed or skipped one only swaps the state of the
 * present.
 */
const HISTORY_LIMIT = 50

export type StudioHistoryEntry<State> = { state: State; labelKey: string | null; timestamp: number }

export type StudioHistory<State> = {
  past: StudioHistoryEntry<State>[]
  present: StudioHistoryEntry<State>
  /** A stack: the next redo is its last entry. */
  future: StudioHistoryEntry<State>[]
}

export type HistoryAction<State> =
  | { type: '__UNDO' | '__REDO' | '__RESET_HISTORY' }
  | { type: '__JUMP_TO'; index: number }
  | { type: '__SET_STATE'; state: State; labelKey: string | null }

export type RecordableAction = { type: string; meta?: { skipHistory?: boolean } }

export function initialHistoryOf<State>(
  state: State,
  labelKey: string | null = null,
): StudioHistory<State> {
  return { past: [], present: { state, labelKey, timestamp: Date.now() }, future: [] }
}

/**
 * Runs from oldest to newest, so the present is at index past.length.
 */
export function historyTimelineOf<State>({ past, present, future }: StudioHistory<State>) {
  return [...past, present, ...future.toReversed()]
}

function jumpedTo<State>(history: StudioHistory<State>, index: number): StudioHistory<State> {
  const timeline = historyTimelineOf(history)
  const present = timeline[index]
  // An index outside the timeline, such as the -1 of an undo without a past, finds no entry and
  // changes nothing.
  if (!present || index === history.past.length) return history
  // With past a, b and present c, a jump to 0 makes a the present and stores the future as c, b,
  // so that the next redo gives b.
  return { past: timeline.slice(0, index), present, future: timeline.slice(index + 1).toReversed() }
}

/** The inner reducer says that nothing changed by returning the very state it was given. */
export function createUndoableReducer<State, Action extends RecordableAction>(
  reducer: (state: State, action: Action) => State,
  labelFor: (action: Action) => string | null,
) {
  function recorded(history: StudioHistory<State>, action: Action): StudioHistory<State> {
    const { past, present } = history
    const state = reducer(present.state, action)
    if (state === present.state) return history
    const labelKey = labelFor(action)
    // The present keeps its label and time, and the redo entries survive.
    if (labelKey === null || action.meta?.skipHistory === true) {
      return { ...history, present: { ...present, state } }
    }
    // initialHistoryOf supplies the empty future and a new timestamp. Once the past would hold 51
    // entries, the oldest is dropped.
    return { ...initialHistoryOf(state, labelKey), past: [...past, present].slice(-HISTORY_LIMIT) }
  }

  return (history: StudioHistory<State>, action: Action | HistoryAction<State>) => {
    // The cast only lets the switch compare types; an action of the wrapped reducer matches none
    // of the cases and goes to the default.
    const own = action as HistoryAction<State>
    switch (own.type) {
      case '__UNDO':
        return jumpedTo(history, history.past.length - 1)
      case '__REDO':
        return jumpedTo(history, history.past.length + 1)
      case '__JUMP_TO':
        return jumpedTo(history, own.index)
      case '__RESET_HISTORY':
        return { past: [], present: history.present, future: [] }
      case '__SET_STATE':
        return initialHistoryOf(own.state, own.labelKey)
      default:
        return recorded(history, action as Action)
    }
  }
}
