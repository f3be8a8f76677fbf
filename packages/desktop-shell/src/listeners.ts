import type { Unsubscribe } from './platform.ts'

export type Listeners<Args extends unknown[], Answer = void> = {
  add(listener: (...args: Args) => Answer): Unsubscribe
  call(...args: Args): Answer[]
}

export const createListeners = <Args extends unknown[], Answer = void>(): Listeners<
  Args,
  Answer
> => {
  let entries: { listener: (...args: Args) => Answer }[] = []
  return {
    add(listener) {
      const entry = { listener }
      entries = [...entries, entry]
      return () => {
        entries = entries.filter((other) => other !== entry)
      }
    },
    call: (...args) => entries.map(({ listener }) => listener(...args)),
  }
}
