import { type ChildProcess, spawn, type SpawnOptions } from 'node:child_process'

export type ChildProcesses = {
  /**
   * Like the runtime's own `spawn`, but the child and everything that it starts end with this
   * process, however this process ends.
   */
  spawn(program: string, args: readonly string[], options?: SpawnOptions): ChildProcess
}

export type ChildProcessesOptions = {
  /** For children that notice the end of the application and still have something to save. */
  patienceSeconds?: number
}

// Reads "+ID" and "-ID" lines. The end of its input means that the application is gone. Its argument
// says how many tenths of a second the groups then have to end by themselves.
const GUARD_SCRIPT = `
groups=' '
while read -r line; do
  id=\${line#?}
  case $line in
    +*) groups="$groups$id " ;;
    -*) groups="\${groups%% $id *} \${groups#* $id }" ;;
  esac
done
left=$1
for id in $groups; do
  while [ "$left" -gt 0 ] && kill -s 0 -- "-$id"; do
    sleep 0.1
    left=$((left - 1))
  done
  kill -s KILL -- "-$id"
done
`

const endGroup = (group: number): void => {
  try {
    process.kill(-group, 'SIGKILL')
  } catch {
    // The group has no process left.
  }
}

/**
 * Every child leads a process group of its own, so that a Ctrl+C in a terminal reaches only the
 * application, which asks before it quits. A small shell watches over the groups.
 */
export const createChildProcesses = ({
  patienceSeconds = 0,
}: ChildProcessesOptions = {}): ChildProcesses => {
  let guard: ChildProcess | undefined

  const startGuard = (): ChildProcess => {
    const shell = spawn('/bin/sh', ['-c', GUARD_SCRIPT, 'guard', `${patienceSeconds * 10}`], {
      detached: true,
      stdio: ['pipe', 'ignore', 'ignore'],
    })
    // A machine out of file handles gives none, and no pipe. The next child tries again.
    shell.once('error', () => {
      guard = undefined
    })
    // Neither the shell nor its pipe may keep an application alive that has nothing left to do.
    shell.unref()
    const input = shell.stdin as unknown as ({ unref(): void } & NodeJS.WritableStream) | undefined
    input?.unref()
    input?.on('error', () => {})
    return shell
  }

  return {
    spawn(program, args, options = {}) {
      guard ??= startGuard()
      const child = spawn(program, args, { ...options, detached: true })
      const group = child.pid
      if (group === undefined) return child
      guard.stdin?.write(`+${group}\n`)
      child.once('exit', () => {
        endGroup(group)
        guard?.stdin?.write(`-${group}\n`)
      })
      return child
    },
  }
}
