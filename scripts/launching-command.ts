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

/** The scripts and shells above this process, up to the command that a person has typed. */
const launchingProcesses = (): number[] => {
  const found = [process.pid]
  while (factsOf(found.at(-1)!, 'environ').includes('\0npm_lifecycle_event=')) {
    found.push(parentOf(found.at(-1)!))
  }
  return found
}

/** Whatever the system puts in the place of a command that has ended is no script runner. */
const isLaunched = (processes: number[]): boolean =>
  processes.length === 1 || /npm|yarn|bun/.test(factsOf(processes.at(-1)!, 'cmdline'))

/** An npm command that is ended by itself leaves its scripts running, and tells them nothing. */
export const whenLaunchingCommandEnds = (end: () => void): void => {
  const atStart = launchingProcesses()
  const timer = setInterval(() => {
    const now = launchingProcesses()
    if (isLaunched(now) && now.join() === atStart.join()) return
    clearInterval(timer)
    end()
  }, POLLING_MILLISECONDS)
  timer.unref()
}
