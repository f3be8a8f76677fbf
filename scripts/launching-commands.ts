import { readFileSync } from 'node:fs'

const POLLING_MILLISECONDS = 500

const factsOf = (process: number, name: 'stat' | 'environ'): string => {
  try {
    return readFileSync(`/proc/${process}/${name}`, 'utf8')
  } catch {
    return ''
  }
}

/** The npm commands above this process, and the shells between them. */
const launchingCommands = (): number[] => {
  const found: number[] = []
  let current = process.pid
  while (factsOf(current, 'environ').includes('\0npm_lifecycle_event=')) {
    // The name before the last bracket may hold anything.
    current = Number(/^.*\) \S (\d+)/s.exec(factsOf(current, 'stat'))?.[1])
    found.push(current)
  }
  return found
}

/** An npm command that is ended by itself leaves its scripts running, and tells them nothing. */
export const whenLaunchingCommandEnds = (end: () => void): void => {
  const atStart = launchingCommands().join()
  const timer = setInterval(() => {
    if (launchingCommands().join() === atStart) return
    clearInterval(timer)
    end()
  }, POLLING_MILLISECONDS)
  timer.unref()
}
