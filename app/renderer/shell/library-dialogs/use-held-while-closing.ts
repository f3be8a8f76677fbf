import { useState } from 'react'

/** The value as it was while a dialog was open: its texts stay put as it fades out. */
export function useHeldWhileClosing<Value>(isOpen: boolean, value: Value): Value {
  const [held, setHeld] = useState(value)
  if (isOpen && held !== value) setHeld(value)
  return isOpen ? value : held
}
