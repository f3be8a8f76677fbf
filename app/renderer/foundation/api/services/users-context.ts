/*
 * Reads the current user, changes preferences and follows the user's live events. runEventStream
 * drives the stream and asks `open` for a connection; each message is then parsed, and those that
 * fit the contract go to the subscriber. The caller's signal is given both to the runner and to
 * the request.
 */
import { parseUserEvent, type UserEvent } from '@kavrix/service-records'
import { type PreferenceChanges, type User, userOf, type UserView } from '@kavrix/service-records'

import type { ApiTransport } from '../api-transport.ts'
import { domainLogger } from '../domain-logger.ts'
import { runEventStream } from '../streams/event-stream-run.ts'

export type UserEventsSubscription = {
  signal: AbortSignal
  onEvent: (event: UserEvent) => void
  onOpen?: () => void
  onClose?: () => void
}

export function createUsersContext({ http, openStream }: ApiTransport) {
  return {
    async me(): Promise<User> {
      return userOf((await http.get<UserView>('users/me')).data)
    },

    async updatePreferences(preferences: PreferenceChanges): Promise<void> {
      await http.patch('users/me/preferences', preferences)
    },

    /** Follows the user's live events until the signal aborts. */
    events: ({ signal, onEvent, onOpen, onClose }: UserEventsSubscription): Promise<void> =>
      runEventStream({
        signal,
        onOpen,
        onClose,
        // The id of the last event goes along once there is one, so the service can tell where to
        // resume; before that the header is left out altogether.
        open: ({ lastEventId }) =>
          openStream('users/me/events', {
            signal,
            headers: lastEventId === undefined ? {} : { 'last-event-id': lastEventId },
          }),
        onEvent: (message) => {
          const parsed = parseUserEvent(message)
          if (parsed.kind === 'event') onEvent(parsed.event)
          // An invalid message is logged and dropped, and the stream goes on. A message that is
          // neither an event nor invalid is passed over in silence.
          if (parsed.kind !== 'invalid') return
          domainLogger.error(`User event ${parsed.type} does not match its contract`, parsed.error)
        },
      }),
  }
}
