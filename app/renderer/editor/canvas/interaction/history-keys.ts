type Keys = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'shiftKey' | 'altKey'>

/** For fields that have to answer these keys in the browser's place. */
export function historyKeyOf(pressed: Keys): 'undo' | 'redo' | undefined {
  if (!(pressed.ctrlKey || pressed.metaKey) || pressed.altKey) return undefined
  const key = pressed.key.toLowerCase()
  if (key === 'y') return 'redo'
  if (key !== 'z') return undefined
  return pressed.shiftKey ? 'redo' : 'undo'
}
