import { createReader } from './reader.ts'

export { greetingOf } from './greetings.ts'
export { interestOf } from './interest.ts'
export { likenessesOf, likenessOfStory } from './likeness.ts'
export { openingsOf } from './openings.ts'
export type { Reader } from './reader.ts'

/** What topics and sentences mean: that of a topic lies close to those that tell it. */
export const meanings = createReader('learnt', new URL('./meaning-thread.ts', import.meta.url))

/** The same for who looks for stories only: it knows "climate change" in the melting of a glacier. */
export const topicMeanings = createReader('topics', new URL('./topics-thread.ts', import.meta.url))

export const meaningsOf = meanings.read
export const ENCODER_VERSION = meanings.version
