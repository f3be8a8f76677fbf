import url from './worker/playback.worklet.ts?worker&url'

/** The address of the module that holds all processors. */
export const workletModuleUrl = (): string => url
