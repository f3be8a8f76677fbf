/*
 * Holds a debounced copy of a value, restarting its timer with each change or direct call of the
 * returned setter.
 */
import { useCallback, useEffect, useRef, useState } from 'react'

/** Follows a value once it has kept still for `delay` milliseconds. */
export function useDebouncedValue<Value>(
  value: Value,
  delay: number,
): [Value, (value: Value) => void] {
  const [debounced, setDebounced] = useState(value)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const set = useCallback(
    (next: Value) => {
      clearTimeout(timer.current)
      // Wrapped, since React would call a function given as the value.
      timer.current = setTimeout(() => setDebounced(() => next), delay)
    },
    [delay],
  )

  const lastSeen = useRef(value)
  useEffect(() => {
    // Skips the first run and a mere change of delay.
    if (Object.is(lastSeen.current, value)) return
    lastSeen.current = value
    set(value)
  }, [value, set])
  useEffect(() => () => clearTimeout(timer.current), [])
  return [debounced, set]
}
