import { once } from 'node:events'
import { connect, type Socket } from 'node:net'

import { COOKIE_PROTOCOL, readCookie } from './authority.ts'

export type DisplayEvent = { type: number; bytes: Buffer }

/** Speaks the X Window System's protocol, as far as numbers alone go. */
export type DisplayConnection = {
  /** The window behind all others. */
  readonly rootWindow: number
  /** The first name that this connection may give to something of its own. */
  readonly firstId: number
  request(operation: number, values: readonly number[]): void
  onEvent(listener: (event: DisplayEvent) => void): void
  close(): void
}

const MESSAGE_BYTES = 32
const ANSWER = 1
const ACCEPTED = 1

const padded = (length: number): number => Math.ceil(length / 4) * 4

const greeting = (cookie: Buffer): Buffer => {
  const protocol = Buffer.from(cookie.length > 0 ? COOKIE_PROTOCOL : '')
  const message = Buffer.alloc(12 + padded(protocol.length) + padded(cookie.length))
  // "l" asks for the low byte of each number first.
  message.write('l')
  message.writeUInt16LE(11, 2)
  message.writeUInt16LE(protocol.length, 6)
  message.writeUInt16LE(cookie.length, 8)
  protocol.copy(message, 12)
  cookie.copy(message, 12 + padded(protocol.length))
  return message
}

/** Gives the socket's bytes in pieces of the wanted lengths. */
const createReader = (socket: Socket) => {
  const pieces = socket[Symbol.asyncIterator]() as AsyncIterator<Buffer>
  let unread = Buffer.alloc(0)
  return async (length: number): Promise<Buffer> => {
    while (unread.length < length) {
      const { value, done } = await pieces.next()
      if (done) throw new Error('The display has gone')
      unread = Buffer.concat([unread, value])
    }
    const bytes = unread.subarray(0, length)
    unread = unread.subarray(length)
    return bytes
  }
}

/** Nothing where the display isn't this computer's own, or refuses. */
export const connectToDisplay = async (address: string): Promise<DisplayConnection | undefined> => {
  const [, number] = /^(?:unix)?:(\d+)(?:\.0)?$/.exec(address) ?? []
  if (!number) return undefined
  const socket = connect(`/tmp/.X11-unix/X${number}`)
  const read = createReader(socket)
  const listeners: ((event: DisplayEvent) => void)[] = []

  const listen = async (): Promise<void> => {
    for (;;) {
      const bytes = await read(MESSAGE_BYTES)
      if (bytes[0] === ANSWER) await read(4 * bytes.readUInt32LE(4))
      else for (const listener of listeners) listener({ type: bytes[0]! & 0x7f, bytes })
    }
  }

  try {
    await once(socket, 'connect')
    socket.on('error', () => {})
    socket.write(greeting(await readCookie(number)))
    const head = await read(8)
    const facts = await read(4 * head.readUInt16LE(6))
    if (head[0] !== ACCEPTED) throw new Error('The display refuses')
    // The screens follow the name of the server's maker and the formats of its pictures.
    const firstScreen = 32 + padded(facts.readUInt16LE(16)) + 8 * facts[21]!
    listen().catch(() => {})
    // The connection alone keeps no application alive.
    socket.unref()
    return {
      rootWindow: facts.readUInt32LE(firstScreen),
      firstId: facts.readUInt32LE(4),
      request(operation, values) {
        const message = Buffer.alloc(4 + 4 * values.length)
        message.writeUInt8(operation)
        message.writeUInt16LE(1 + values.length, 2)
        values.forEach((value, index) => message.writeUInt32LE(value >>> 0, 4 + 4 * index))
        socket.write(message)
      },
      onEvent: (listener) => void listeners.push(listener),
      close: () => void socket.end(),
    }
  } catch {
    socket.destroy()
    return undefined
  }
}
