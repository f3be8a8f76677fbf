import { messageNetworks } from './messages/message-networks.ts'

/** What has been read so far, for another thread that then need not read the same again. */
export type Readings = typeof messageNetworks.kept

export const readingsSoFar = (): Readings => messageNetworks.kept

export const keepReadings = (readings: Readings): void => messageNetworks.keep(readings)
