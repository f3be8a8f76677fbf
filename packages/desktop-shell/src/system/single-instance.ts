import { createHash, randomBytes, randomUUID } from 'node:crypto'
import { link, mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer, connect, type Socket } from 'node:net'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { setTimeout as wait } from 'node:timers/promises'

const ACCEPTED = 'accepted'
const RETRY_MILLISECONDS = 50
/** How long a start waits for an instance that is still on its way out. */
const PATIENCE_MILLISECONDS = 15_000

export type SingleInstance = {
  /** False when another instance runs and has taken the arguments. */
  acquire(args: readonly string[]): Promise<boolean>
}

/** A text that only this person's processes can read, so that nobody else can send arguments. */
const readKey = async (userDataFolder: string): Promise<string> => {
  const path = join(userDataFolder, 'instance-key')
  const readAgain = () => readFile(path, 'utf8')
  try {
    return await readAgain()
  } catch {
    const draft = `${path}-${randomUUID()}`
    await mkdir(userDataFolder, { recursive: true, mode: 0o700 })
    try {
      await writeFile(draft, randomBytes(24).toString('hex'), { mode: 0o600 })
      // The key appears as a whole, and never in place of the one that another start has made.
      await link(draft, path).catch(() => {})
    } finally {
      await rm(draft, { force: true })
    }
    return readAgain()
  }
}

const isAcceptedBy = async (address: string, key: string, args: readonly string[]) => {
  const socket = connect(address)
  try {
    socket.end(`${key}\n${JSON.stringify(args)}`)
    return (await text(socket)) === ACCEPTED
  } catch {
    return false
  }
}

const addressOf = (userDataFolder: string): string => {
  const name = createHash('sha256').update(`${process.getuid?.()} ${userDataFolder}`).digest('hex')
  // A leading NUL asks for a name outside of the file system. It goes when its process goes.
  return `\0desktop-shell-${name}`
}

/** False when another process listens there. */
const listen = (address: string, receive: (socket: Socket) => void): Promise<boolean> =>
  new Promise((resolve, reject) => {
    const server = createServer({ allowHalfOpen: true }, receive)
    server.once('error', (error: NodeJS.ErrnoException) => {
      if (error.code === 'EADDRINUSE') resolve(false)
      else reject(error)
    })
    server.listen(address, () => resolve(true))
    server.unref()
  })

/**
 * For programs that start an instance and what it needs. False when no instance runs that would take
 * the arguments; until this process ends, the same question then waits in every other process.
 */
export const handOverToRunningInstance = async (
  userDataFolder: string,
  args: readonly string[],
): Promise<boolean> => {
  const key = await readKey(userDataFolder)
  const address = addressOf(userDataFolder)
  while (!(await isAcceptedBy(address, key, args))) {
    if (await listen(`${address}-starter`, (socket) => socket.destroy())) return false
    await wait(RETRY_MILLISECONDS)
  }
  return true
}

export const createSingleInstance = (
  userDataFolder: string,
  receive: (args: readonly string[]) => void,
  /** While it says yes, new starts wait until this instance has ended. */
  isLeaving: () => boolean,
): SingleInstance => {
  const address = addressOf(userDataFolder)

  const answer = async (socket: Socket, key: string): Promise<void> => {
    // The answer still has to go out, so reading to the end must not close the socket.
    const message = await text(socket.iterator({ destroyOnReturn: false }))
    const end = message.indexOf('\n')
    if (isLeaving() || message.slice(0, end) !== key) return void socket.destroy()
    const args = JSON.parse(message.slice(end + 1)) as string[]
    socket.end(ACCEPTED)
    receive(args)
  }

  return {
    async acquire(args) {
      const key = await readKey(userDataFolder)
      const receiveArguments = (socket: Socket): void => {
        answer(socket, key).catch(() => socket.destroy())
      }
      const end = Date.now() + PATIENCE_MILLISECONDS
      while (Date.now() < end) {
        if (await listen(address, receiveArguments)) return true
        if (await isAcceptedBy(address, key, args)) return false
        await wait(RETRY_MILLISECONDS)
      }
      return false
    },
  }
}
