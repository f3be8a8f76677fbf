import type { Readable, Writable } from 'node:stream'

import type { Unsubscribe } from '../platform.ts'

/** One attached target, or the browser itself. */
export type DebuggingSession = {
  send<Result = unknown>(method: string, params?: object): Promise<Result>
  on<Params>(event: string, listener: (params: Params) => void): Unsubscribe
}

export type DebuggingConnection = DebuggingSession & {
  session(id: string): DebuggingSession
}

type Message = {
  id?: number
  method?: string
  params?: unknown
  sessionId?: string
  result?: unknown
  error?: { message: string }
}

type Waiting = { resolve: (result: unknown) => void; reject: (error: Error) => void }

const readMessages = (input: Readable, receive: (message: Message) => void): void => {
  let unfinished: Buffer[] = []
  input.on('data', (data: Buffer) => {
    let start = 0
    for (let end = data.indexOf(0); end !== -1; end = data.indexOf(0, start)) {
      const text = Buffer.concat([...unfinished, data.subarray(start, end)]).toString()
      unfinished = []
      start = end + 1
      receive(JSON.parse(text) as Message)
    }
    if (start < data.length) unfinished.push(data.subarray(start))
  })
}

/** Speaks the browser's debugging protocol over its pipe: JSON texts, each ended by a NUL. */
export const createDebuggingConnection = (
  input: Readable,
  output: Writable,
): DebuggingConnection => {
  const waiting = new Map<number, Waiting>()
  const listeners = new Map<string, Set<(params: never) => void>>()
  let lastId = 0
  let isClosed = false

  const receive = ({ id, method, params, sessionId = '', result, error }: Message): void => {
    if (id === undefined) {
      for (const listener of listeners.get(`${sessionId} ${method}`) ?? [])
        listener(params as never)
      return
    }
    const caller = waiting.get(id)
    waiting.delete(id)
    if (error) caller?.reject(new Error(error.message))
    else caller?.resolve(result)
  }

  const close = (): void => {
    isClosed = true
    for (const { reject } of waiting.values()) reject(new Error('The browser has ended'))
    waiting.clear()
  }

  readMessages(input, receive)
  input.once('close', close)
  input.on('error', close)
  output.on('error', close)

  const sessionOf = (sessionId: string | undefined): DebuggingSession => ({
    send: <Result>(method: string, params: object = {}) =>
      new Promise<Result>((resolve, reject) => {
        if (isClosed) return reject(new Error('The browser has ended'))
        const id = ++lastId
        waiting.set(id, { resolve: resolve as Waiting['resolve'], reject })
        output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
      }),
    on(event, listener) {
      const key = `${sessionId ?? ''} ${event}`
      const others = listeners.get(key) ?? new Set()
      listeners.set(key, others.add(listener))
      return () => others.delete(listener)
    },
  })

  return { ...sessionOf(undefined), session: sessionOf }
}
