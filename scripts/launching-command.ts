import { readFileSync } from 'node:fs'

const POLLING_MILLISECONDS = 500

const factsOf = (process: number, name: 'stat' | 'environ' | 'cmdline'): string => {
  try {
    return readFileSync(`/proc/${process}/${name}`, 'utf8')
  } catch {
    return ''
  }
}

const parentOf = (process: number): number =>
  // The name before the last bracket may hold anything.
  Number(/^.*\) \S (\d+)/s.exec(factsOf(process, 'stat'))?.[1])

/** Follows the scripts and shells above this process up to the command that a person has typed. */
const isLaunchingCommandAlive = (): boolean => {
  let current = process.pid
  while (factsOf(current, 'environ').includes('\0npm_lifecycle_event=')) current = parentOf(current)
  // Whatever the system puts in the place of a command that has ended is no script runner.
  return current === process.pid || /npm|yarn|bun/.test(factsOf(current, 'cmdline'))
}

/** An npm command that is ended by itself leaves its scripts running, and tells them nothing. */
export const whenLaunchingCommandEnds = (end: () => void): void => {
  const timer = setInterval(() => {
    if (isLaunchingCommandAlive()) return
    clearInterval(timer)
    end()
  }, POLLING_MILLISECONDS)
  timer.unref()
}
