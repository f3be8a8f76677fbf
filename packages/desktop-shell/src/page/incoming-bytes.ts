import type { IncomingMessage } from 'node:http'

/** Joins byte arrays, which come as requests, with the messages that they belong to. */
export type IncomingBytes = {
  receive(token: string, request: IncomingMessage): Promise<void>
  take(token: string): Promise<Uint8Array>
}

const readBody = async (request: IncomingMessage): Promise<Uint8Array> => {
  const length = Number(request.headers['content-length'])
  if (!Number.isSafeInteger(length)) throw new Error('The page sent bytes of unknown length')
  const bytes = Buffer.allocUnsafeSlow(length)
  let position = 0
  for await (const piece of request as AsyncIterable<Buffer>) {
    position += piece.copy(bytes, position)
  }
  if (position !== length) throw new Error('The page stopped sending its bytes')
  return bytes
}

export const createIncomingBytes = (): IncomingBytes => {
  const arrivals = new Map<string, PromiseWithResolvers<Uint8Array>>()

  // Whichever of the two comes first, the request or the message, opens the entry.
  const arrivalOf = (token: string): PromiseWithResolvers<Uint8Array> => {
    const known = arrivals.get(token)
    if (known) return known
    const arrival = Promise.withResolvers<Uint8Array>()
    arrival.promise.catch(() => {})
    arrivals.set(token, arrival)
    return arrival
  }

  return {
    async receive(token, request) {
      const arrival = arrivalOf(token)
      try {
        arrival.resolve(await readBody(request))
      } catch (error) {
        arrival.reject(error)
        throw error
      }
    },
    async take(token) {
      try {
        return await arrivalOf(token).promise
      } finally {
        arrivals.delete(token)
      }
    },
  }
}
