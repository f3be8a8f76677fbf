type Command = readonly [action: string, ...details: unknown[]]
type CommandFunction = (...command: Command) => void

const queue: Command[] = []

/** Commands wait for the service's script and then run in their order. */
export function sessionAnalyticsCall(...command: Command): void {
  const run = commandFunction()
  queue.push(command)
  if (!run) return
  for (const queued of queue.splice(0)) run(...queued)
}

function commandFunction(): CommandFunction | undefined {
  return 'clarity' in window && typeof window.clarity === 'function'
    ? (window.clarity as CommandFunction)
    : undefined
}
