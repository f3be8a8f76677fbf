import { readdirSync, readFileSync } from 'node:fs'

type RunningProcess = { id: number; group: number; command: string }

const readProcess = (id: string): RunningProcess | undefined => {
  try {
    const command = readFileSync(`/proc/${id}/cmdline`, 'utf8').replaceAll('\0', ' ')
    // The name before the last bracket may hold anything.
    const facts = readFileSync(`/proc/${id}/stat`, 'utf8')
      .replace(/^.*\) /s, '')
      .split(' ')
    const [state, , group] = facts
    return state === 'Z' ? undefined : { id: Number(id), group: Number(group), command }
  } catch {
    // It has ended meanwhile.
    return undefined
  }
}

export const runningProcesses = (): RunningProcess[] =>
  readdirSync('/proc')
    .filter((name) => /^\d+$/.test(name))
    .map(readProcess)
    .filter((found) => found !== undefined)

/** The browser that shows the window of the application with this user data folder. */
export const browserOf = (userDataFolder: string): RunningProcess | undefined =>
  runningProcesses().find(
    ({ command }) =>
      command.includes(userDataFolder) &&
      command.includes('--remote-debugging-pipe') &&
      !command.includes('--type='),
  )
