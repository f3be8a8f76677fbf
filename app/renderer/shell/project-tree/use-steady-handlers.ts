import { useLayoutEffect, useRef, useState } from 'react'

type Handlers = Readonly<Record<string, (...values: never[]) => unknown>>

/** Functions that stay the same for good and do what the latest render has given them to do. */
export function useSteadyHandlers<Given extends Handlers>(handlers: Given): Given {
  const latest = useRef(handlers)
  useLayoutEffect(() => {
    latest.current = handlers
  })
  const [steady] = useState(() => {
    const callLatest = (name: keyof Given) => [
      name,
      (...values: never[]) => latest.current[name]!(...values),
    ]
    return Object.fromEntries(Object.keys(handlers).map(callLatest)) as Given
  })
  return steady
}
