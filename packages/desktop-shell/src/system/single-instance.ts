import { once } from 'node:events'
import { closeSync, openSync } from 'node:fs'
import { chmod, mkdir, rm } from 'node:fs/promises'
import { createServer, connect, type Socket } from 'node:net'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { setTimeout as wait } from 'node:timers/promises'

import { takeFileLock } from '@kavrix/processes'

import { readMachineIdentity } from '../machine-identity.ts'

const ACCEPTED = 'accepted'
const RETRY_MILLISECONDS = 50
/** How long a start waits for an instance that is still on its way out. */
const PATIENCE_MILLISECONDS = 15_000
const SOCKET = 'socket'

export type SingleInstance = {
  /** False when another instance runs and has taken the arguments. */
  acquire(args: readonly string[]): Promise<boolean>
}

/**
 * Arguments can hold a sign-in code, so instances meet where no other person's programs can go. A
 * folder that computers share has a place for each of them.
 */
const prepareMeetingPlace = async (userDataFolder: string): Promise<string> => {
  const folder = join(userDataFolder, 'instance', await readMachineIdentity())
  await mkdir(folder, { recursive: true, mode: 0o700 })
  await chmod(folder, 0o700)
  return folder
}

/** A socket's address must be short, however deep its folder lies. */
const addressIn = (openFolder: number): string => `/proc/self/fd/${openFolder}/${SOCKET}`

const isAcceptedIn = async (folder: string, args: readonly string[]): Promise<boolean> => {
  const openFolder = openSync(folder, 'r')
  try {
    const socket = connect(addressIn(openFolder))
    socket.end(JSON.stringify(args))
    return (await text(socket)) === ACCEPTED
  } catch {
    return false
  } finally {
    closeSync(openFolder)
  }
}

const readArguments = (message: string): string[] => {
  const args: unknown = JSON.parse(message)
  if (Array.isArray(args) && args.every((arg) => typeof arg === 'string')) return args
  throw new TypeError('Another start must send its arguments')
}

/** Only for the process that holds the lock: whatever stands there was left by a crash. */
const listen = async (folder: string, receive: (socket: Socket) => void): Promise<void> => {
  await rm(join(folder, SOCKET), { force: true })
  const server = createServer({ allowHalfOpen: true }, receive)
  // The address holds as long as the folder stays open.
  await once(server.listen(addressIn(openSync(folder, 'r'))), 'listening')
  server.unref()
}

/**
 * For programs that start an instance and what it needs. False when no instance runs that would take
 * the arguments; until this process ends, the same question then waits in every other process.
 */
export const handOverToRunningInstance = async (
  userDataFolder: string,
  args: readonly string[],
): Promise<boolean> => {
  const folder = await prepareMeetingPlace(userDataFolder)
  while (!(await isAcceptedIn(folder, args))) {
    if (takeFileLock(join(folder, 'starter-lock'))) return false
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
  const answer = async (socket: Socket): Promise<void> => {
    // The answer still has to go out, so reading to the end must not close the socket.
    const message = await text(socket.iterator({ destroyOnReturn: false }))
    if (isLeaving()) return void socket.destroy()
    const args = readArguments(message)
    socket.end(ACCEPTED)
    receive(args)
  }

  return {
    async acquire(args) {
      const folder = await prepareMeetingPlace(userDataFolder)
      const end = Date.now() + PATIENCE_MILLISECONDS
      while (Date.now() < end) {
        if (takeFileLock(join(folder, 'lock'))) {
          await listen(folder, (socket) => void answer(socket).catch(() => socket.destroy()))
          return true
        }
        if (await isAcceptedIn(folder, args)) return false
        await wait(RETRY_MILLISECONDS)
      }
      return false
    },
  }
}
