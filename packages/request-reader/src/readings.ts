import { messageNetworks } from './messages/message-networks.ts'
import { requestNetworks } from './request-networks.ts'

/** What has been read so far, for another thread that then need not read the same again. */
export type Readings = {
  requests: typeof requestNetworks.kept
  messages: typeof messageNetworks.kept
}

export const readingsSoFar = (): Readings => ({
  requests: requestNetworks.kept,
  messages: messageNetworks.kept,
})

export function keepReadings({ requests, messages }: Readings): void {
  requestNetworks.keep(requests)
  messageNetworks.keep(messages)
}
