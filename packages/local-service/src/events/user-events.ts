import type { Addresses } from '../server/addresses.ts'
import { type EventStream, openEventStream } from '../server/event-stream.ts'
import type { Fields } from '../server/fields.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'

/** The body of an event, read when it is sent; undefined when there is nothing left to tell. */
type EventBody = (entityId: string, addresses: Addresses) => Fields | undefined

type LoggedEvent = {
  id: number
  type: string
  entityId: string
  /** Set only for events that were given with their body. */
  body?: Fields
}
type Listener = { addresses: Addresses; stream: EventStream }

export type UserEvents = {
  describe: (type: string, body: EventBody) => void
  publish: (userId: string, type: string, entityId: string, body?: Fields) => void
  /** Ends the open streams of one user, or of all. */
  endStreams: (userId?: string) => void
  routes: UserRoute[]
}

const MAX_LOGGED_EVENTS = 500

export function createUserEvents(store: RecordStore, now: () => number): UserEvents {
  const logs = store.table<{ events: LoggedEvent[] }>('userEvents')
  const bodies = new Map<string, EventBody>()
  const listeners = new Map<string, Set<Listener>>()
  let lastId = Math.max(0, ...logs.all().map(({ events }) => events.at(-1)?.id ?? 0))

  const eventsOf = (userId: string): LoggedEvent[] => logs.get(userId)?.events ?? []
  const listenersOf = (userId: string): Set<Listener> => listeners.get(userId) ?? new Set()

  const send = ({ addresses, stream }: Listener, event: LoggedEvent): void => {
    const body = event.body ?? bodies.get(event.type)?.(event.entityId, addresses)
    if (!body) return
    const data = { version: event.id, ...body }
    stream.send({ id: event.id, event: event.type, data })
  }

  return {
    describe: (type, body) => bodies.set(type, body),
    publish: (userId, type, entityId, body) => {
      // Clock times keep ids growing even when the last ones before a crash were not saved.
      lastId = Math.max(lastId + 1, now())
      const event = { id: lastId, type, entityId, body }
      logs.put(userId, { events: [...eventsOf(userId), event].slice(-MAX_LOGGED_EVENTS) })
      for (const listener of listenersOf(userId)) send(listener, event)
    },
    endStreams: (userId) => {
      const users = userId === undefined ? [...listeners.keys()] : [userId]
      for (const listener of users.flatMap((user) => [...listenersOf(user)])) listener.stream.end()
    },
    routes: [
      userRoute('GET', 'users/me/events', ({ userId, addresses, headers }) => {
        const listener = { addresses, stream: openEventStream() }
        const lastSeen = Number(headers['last-event-id'] || Infinity)
        for (const event of eventsOf(userId)) if (event.id > lastSeen) send(listener, event)
        listeners.set(userId, listenersOf(userId).add(listener))
        listener.stream.onClose(() => listenersOf(userId).delete(listener))
        return listener.stream.answer
      }),
    ],
  }
}
